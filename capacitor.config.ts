/** The app as phones and tablets know it. `npm run phone` makes the projects for Android Studio and Xcode from it. */
export default {
  appId: 'com.halvorn.panel',
  appName: 'Halvorn',
  webDir: 'dist',
  backgroundColor: '#15181c',
  // The log would hold whatever the panel stores, the PIN included.
  loggingBehavior: 'none',
  plugins: {
    SystemBars: { style: 'DARK', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
  },
}
