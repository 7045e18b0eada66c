const {
  AndroidConfig,
  withAndroidManifest,
  withAppBuildGradle,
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
module.exports = (config) => withTexts(withFeatures(withCode(withSmallWindow(config))));
