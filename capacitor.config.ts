import packageJson from './package.json' with { type: 'json' }

/** The app as phones and tablets know it. `npm run phone` makes the projects for Android Studio and Xcode from it. */
export default {
  appId: 'com.halvorn.panel',
  appName: 'Halvorn',
  webDir: 'dist',
  backgroundColor: '#15181c',
  // The log would hold whatever the panel stores, the PIN included.
  loggingBehavior: 'none',
  // Nothing registers a phone for push messages yet, and stores want to know more of an app that could. Push takes the
  // plugin that is left out here, on Android also "google-services.json", and on an iPhone the entitlement and the two
  // methods of AppDelegate.swift that the plugin's README shows.
  includePlugins: Object.keys(packageJson.dependencies).filter(name => name !== '@capacitor/push-notifications'),
  android: { minWebViewVersion: 111 },
  // Shown where the web view is older. On an iPhone any interrupted load would show it.
  server: process.argv.includes('android') ? { errorPath: 'outdated.html' } : {},
  plugins: {
    SystemBars: { style: 'DARK', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
  },
}
