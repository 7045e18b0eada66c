const {
  AndroidConfig,
  withAndroidManifest,
  withAppBuildGradle,
  withMainActivity,
  withSettingsGradle,
  withStringsXml,
} = require('expo/config-plugins');

/** By the names that Google Play knows. */
const features = { kelbo: 'Kelbo', brovikmanager: 'Brovik Manager' };
const names = Object.keys(features);

const withSmallWindow = (config) =>
  withAndroidManifest(config, (mod) => {
    const activity = AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults);
    activity.$['android:supportsPictureInPicture'] = 'true';
    return mod;
  });

/**
 * React Native drops an intent that comes before it has started, and reads the activity's own instead: the one
 * that first opened the app, if Android had ended its process since.
 */
const withNewestIntent = (config) =>
  withMainActivity(config, (mod) => {
    const { modResults: file } = mod;
    const opening = 'class MainActivity : ReactActivity() {\n';
    if (!file.contents.includes(opening)) throw new Error('The main activity has another form.');
    if (!file.contents.includes('setIntent')) {
      file.contents = file.contents.replace(opening, `${opening}${keepIntent}\n`);
    }
    return mod;
  });

const keepIntent = `  override fun onNewIntent(intent: android.content.Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }
`;

/** A development build of any kind talks to the local server, which has no certificate. */
const withPlainHttp = (config, { isProduction }) =>
  withAndroidManifest(config, (mod) => {
    const { $: settings } = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
    settings['android:usesCleartextTraffic'] = String(!isProduction);
    return mod;
  });

/** The features have none, and say so in manifests that Gradle merges into the app's. */
const withCode = (config) =>
  withAndroidManifest(config, (mod) => {
    const manifest = AndroidConfig.Manifest.ensureToolsAvailable(mod.modResults);
    const { $: settings } = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest);
    const replaced = settings['tools:replace']?.split(',') ?? [];
    settings['android:hasCode'] = 'true';
    settings['tools:replace'] = [...new Set([...replaced, 'android:hasCode'])].join(',');
    return mod;
  });

/** Adds the text once, as the project may have been generated before. */
function addOnce(gradleFile, text) {
  if (!gradleFile.contents.includes(text)) gradleFile.contents += `\n${text}\n`;
}

const withFeatures = (config) =>
  withAppBuildGradle(
    withSettingsGradle(config, (mod) => {
      for (const name of names) {
        addOnce(
          mod.modResults,
          `include ':${name}'\nproject(':${name}').projectDir = new File(rootDir, '../modules/features/${name}')`,
        );
      }
      return mod;
    }),
    (mod) => {
      const list = names.map((name) => `':${name}'`).join(', ');
      addOnce(mod.modResults, `android.dynamicFeatures = [${list}]`);
      addOnce(mod.modResults, "apply from: '../../modules/features/app.gradle'");
      return mod;
    },
  );

const withTexts = (config) =>
  withStringsXml(config, (mod) => {
    const texts = { link_scheme: config.scheme };
    for (const name of names) texts[`title_${name}`] = features[name];
    const items = Object.entries(texts).map(([name, _]) => ({ $: { name }, _ }));
    mod.modResults = AndroidConfig.Strings.setStringItem(items, mod.modResults);
    return mod;
  });

/** What the app's own Android side needs of the generated project. The rest is in its own manifests. */
module.exports = (config, options) =>
  [withSmallWindow, withNewestIntent, withPlainHttp, withCode, withFeatures, withTexts].reduce(
    (changed, change) => change(changed, options),
    config,
  );
