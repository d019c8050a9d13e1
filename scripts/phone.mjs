/**
 * Makes the app: builds the panel and puts it into a project for Android Studio (`npm run phone -- android`) or for Xcode
 * (`npm run phone -- ios`). The first run makes that project. From then on it belongs to whoever builds the app, and only
 * gets the new panel and its plugins.
 */
import { execSync } from 'node:child_process'
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { build } from 'vite'

const ground = '#15181c'

/** What a project needs beyond Capacitor's template. */
const systems = {
  android: {
    changes: [
      {
        // Without "neverForLocation", Android finds no module for an app that may not know where the phone is.
        file: 'app/src/main/AndroidManifest.xml',
        pattern: '</manifest>',
        text: `    <uses-permission android:name="android.permission.ACCESS_COARSE_LOCATION" android:maxSdkVersion="30" />
    <uses-permission android:name="android.permission.ACCESS_FINE_LOCATION" android:maxSdkVersion="30" />
    <uses-permission android:name="android.permission.BLUETOOTH_SCAN" android:usesPermissionFlags="neverForLocation" />
</manifest>`,
      },
      {
        // It shows through the status bar, which is white until Android 9 otherwise, as its signs are.
        file: 'app/src/main/res/values/styles.xml',
        pattern: '<item name="android:background">@null</item>',
        text: `$&
        <item name="android:windowBackground">${ground}</item>`,
      },
      {
        file: 'app/src/main/res/values/styles.xml',
        pattern: '<item name="android:background">@drawable/splash</item>',
        text: `<item name="windowSplashScreenBackground">${ground}</item>
        <item name="windowSplashScreenAnimatedIcon">@mipmap/ic_launcher</item>`,
      },
    ],
    // Gradle 8 of Capacitor's template can't run on the Java that today's Android Studio brings.
    next: `Open the folder "android" in Android Studio and choose the Gradle JDK 21, under
Settings > Build, Execution, Deployment > Build Tools > Gradle. Then connect a phone and press Run.`,
  },
  ios: {
    changes: [
      {
        // Older systems lack what the panel is built with.
        file: 'App/App.xcodeproj/project.pbxproj',
        pattern: /(?<=IPHONEOS_DEPLOYMENT_TARGET = )15\.0/g,
        text: '16.4',
      },
      {
        // The App Store refuses an app that doesn't say why it keeps settings.
        file: 'App/App/PrivacyInfo.xcprivacy',
        pattern: /^$/,
        text: `<?xml version="1.0" encoding="UTF-8"?>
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
        pattern: /.*config\.xml.*\n/g,
        text: line => line + line.replaceAll('30F8', '30F9').replaceAll('config.xml', 'PrivacyInfo.xcprivacy'),
      },
      {
        file: 'App/App/Info.plist',
        pattern: /<\/dict>\s*<\/plist>/,
        text: `	<key>NSBluetoothAlwaysUsageDescription</key>
	<string>The panel talks to the module of your coach over Bluetooth.</string>
$&`,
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

await build({ logLevel: 'warn' })
if (!existsSync(system)) makeProject()
tool(`cap sync ${system}`)
console.log(`\n${systems[system].next}`)

/** Whole or not at all, since the next run takes what is there as it is. */
function makeProject() {
  // Ctrl+C ends the tool that runs, which counts as its failure.
  process.once('SIGINT', () => {})
  try {
    tool(`cap add ${system}`)
    drawPictures()
    for (const { file, pattern, text } of systems[system].changes) {
      const path = `${system}/${file}`
      const before = existsSync(path) ? readFileSync(path, 'utf8') : ''
      const after = before.replace(pattern, text)
      if (after === before) throw new Error(`Capacitor's template has changed: ${pattern} is not in ${path}`)
      writeFileSync(path, after)
    }
  } catch (error) {
    rmSync(system, { recursive: true, force: true })
    throw error
  }
}

/** The icon of the app, and what shows while it starts. */
function drawPictures() {
  const look = [
    '--assetPath public',
    '--logoSplashTargetWidth 800',
    `--iconBackgroundColor "${ground}"`,
    `--splashBackgroundColor "${ground}"`,
    `--splashBackgroundColorDark "${ground}"`,
  ]
  const pictures = tool(`capacitor-assets generate --${system} ${look.join(' ')}`, 'pipe')
  // The tool says what is wrong, but ends as if all were well.
  if (!pictures.includes('CREATE')) throw new Error('The pictures of the app could not be made')
}

/**
 * Runs a tool of Capacitor. npx fetches it the first time, as few need one and they are large, and with it a Node.js that
 * reads TypeScript, where this one doesn't. The tool runs on that: it doesn't matter that this one is too old for it.
 */
function tool(command, output = 'inherit') {
  const { devDependencies } = JSON.parse(readFileSync('package.json', 'utf8'))
  const packages = [`@capacitor/cli@${devDependencies['@capacitor/android']}`, '@capacitor/assets@4']
  if (!process.features.typescript) packages.push('node@22')
  const options = ['--yes --no-engine-strict --loglevel=error', ...packages.map(name => `--package="${name}"`)]
  return execSync(`npx ${options.join(' ')} ${command}`, { stdio: ['inherit', output, 'inherit'] })
}
