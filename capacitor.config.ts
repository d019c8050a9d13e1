/** The app as phones and tablets know it. `npm run phone` makes the projects for Android Studio and Xcode from it. */
export default {
  appId: 'com.halvorn.panel',
  appName: 'Halvorn',
  webDir: 'dist',
  backgroundColor: '#15181c',
  // The log would hold whatever the panel stores, the PIN included.
  loggingBehavior: 'none',
  android: { minWebViewVersion: 111 },
  // Shown where the web view is older. On an iPhone any interrupted load would show it.
  server: process.argv.includes('android') ? { errorPath: 'outdated.html' } : {},
  plugins: {
    SystemBars: { style: 'DARK', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
  },
}
