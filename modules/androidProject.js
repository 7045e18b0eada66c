const { AndroidConfig, withAndroidManifest } = require('expo/config-plugins');

/** What the app's own Android side needs of the generated project. The rest is in its own manifests. */
module.exports = (config) =>
  withAndroidManifest(config, (mod) => {
    const activity = AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults);
    activity.$['android:supportsPictureInPicture'] = 'true';
    return mod;
  });
