/**
 * Makes the app: builds the panel and puts it into a project for Android Studio (`npm run phone -- android`) or for Xcode
 * (`npm run phone -- ios`). A project that is there already is brought up to date and keeps what was set in it.
 */
import { execSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { build } from 'vite'

const ground = '#15181c'

/** Changes to the files of a new project. Each pattern also finds what an earlier run has put there. */
const systems = {
  android: {
    changes: [
      {
        // Without "neverForLocation", Android finds no module for an app that may not know where the phone is.
        file: 'app/src/main/AndroidManifest.xml',
        pattern: /(\s*<uses-permission android:name="android.permission.(ACCESS|BLUETOOTH)_.*)*\s*<\/manifest>/,
        text: `
    <uses-permission android:name="android.permission.ACCESS_COARSE_LOCATION" android:maxSdkVersion="30" />
    <uses-permission android:name="android.permission.ACCESS_FINE_LOCATION" android:maxSdkVersion="30" />
    <uses-permission android:name="android.permission.BLUETOOTH_SCAN" android:usesPermissionFlags="neverForLocation" />
</manifest>`,
      },
      {
        // It shows through the status bar, which is white until Android 9 otherwise, as its signs are.
        file: 'app/src/main/res/values/styles.xml',
        pattern: /(?<=<item name="android:background">@null<\/item>)(\s*<item name="android:windowBackground">.*)?/,
        text: `
        <item name="android:windowBackground">${ground}</item>`,
      },
      {
        file: 'app/src/main/res/values/styles.xml',
        pattern: /(?<=parent="Theme.SplashScreen">)[\s\S]*?(?=<\/style>)/,
        text: `
        <item name="windowSplashScreenBackground">${ground}</item>
        <item name="windowSplashScreenAnimatedIcon">@mipmap/ic_launcher</item>
    `,
      },
    ],
    next: 'Open the folder "android" in Android Studio, connect a phone and press Run.',
  },
  ios: {
    changes: [
      {
        // Older systems lack what the panel is built with.
        file: 'App/App.xcodeproj/project.pbxproj',
        pattern: /(?<=IPHONEOS_DEPLOYMENT_TARGET = )[\d.]+/g,
        text: '16.4',
      },
      {
        // The App Store refuses an app that doesn't say why it keeps settings.
        file: 'App/App/PrivacyInfo.xcprivacy',
        pattern: /^[\s\S]*$/,
        text: found =>
          found ||
          `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
	<key>NSPrivacyAccessedAPITypes</key>
	<array>
		<dict>
			<key>NSPrivacyAccessedAPIType</key>
			<string>NSPrivacyAccessedAPICategoryUserDefaults</string>
			<key>NSPrivacyAccessedAPITypeReasons</key>
			<array>
				<string>CA92.1</string>
			</array>
		</dict>
	</array>
</dict>
</plist>
`,
      },
      {
        // Xcode packs that file wherever it packs config.xml, under ids that follow those of the other.
        file: 'App/App.xcodeproj/project.pbxproj',
        pattern: /(.*config\.xml.*\n)(.*PrivacyInfo\.xcprivacy.*\n)?/g,
        text: (_, line) => line + line.replaceAll('30F8', '30F9').replaceAll('config.xml', 'PrivacyInfo.xcprivacy'),
      },
      {
        file: 'App/App/Info.plist',
        pattern: /(\s*<key>NSBluetoothAlwaysUsageDescription<\/key>\s*<string>.*)?\s*<\/dict>\s*<\/plist>/,
        text: `
	<key>NSBluetoothAlwaysUsageDescription</key>
	<string>The panel talks to the module of your coach over Bluetooth.</string>
</dict>
</plist>`,
      },
      {
        // The system tells the app, not the web view, how its registration for messages went.
        file: 'App/App/AppDelegate.swift',
        pattern: /(\s*func application\(.*, did(FailTo)?Register.*\{\s*.*\s*\})*\s*\}\s*$/,
        text: `

    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken token: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: token)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
}
`,
      },
    ],
    next: 'Open "ios/App/App.xcodeproj" in Xcode, choose your team under "Signing & Capabilities", connect a phone and press Run.',
  },
}

const system = process.argv[2]
if (!Object.hasOwn(systems, system)) {
  console.error('Say for which phone: npm run phone -- android, or npm run phone -- ios')
  process.exit(1)
}
const { changes, next } = systems[system]

await build({ logLevel: 'warn' })
tool(`cap ${existsSync(system) ? 'sync' : 'add'} ${system}`)
const look = [
  '--assetPath public',
  '--logoSplashTargetWidth 800',
  `--iconBackgroundColor "${ground}"`,
  `--splashBackgroundColor "${ground}"`,
  `--splashBackgroundColorDark "${ground}"`,
]
const pictures = tool(`capacitor-assets generate --${system} ${look.join(' ')}`, 'pipe')
// It says what is wrong with a picture, but ends as if all were well.
if (!pictures.includes('CREATE')) process.exit(1)
for (const { file, pattern, text } of changes) {
  const path = `${system}/${file}`
  const before = existsSync(path) ? readFileSync(path, 'utf8') : ''
  if (!pattern.test(before)) throw new Error(`${path} has changed: ${pattern} finds nothing`)
  writeFileSync(path, before.replace(pattern, text))
}
console.log(`\n${next}`)

/**
 * Runs a tool of Capacitor. npx fetches it the first time, as few need one and they are large, and with it a Node.js that
 * reads TypeScript, where this one doesn't.
 */
function tool(command, output = 'inherit') {
  const { devDependencies } = JSON.parse(readFileSync('package.json', 'utf8'))
  const packages = [`@capacitor/cli@${devDependencies['@capacitor/android']}`, '@capacitor/assets@4']
  if (!process.features.typescript) packages.push('node@22')
  const options = packages.map(name => `--package="${name}"`).join(' ')
  return execSync(`npx --yes --loglevel=error ${options} ${command}`, { stdio: ['inherit', output, 'inherit'] })
}
