// Generates the Android project, and checks that it has what the app's code and its libraries ask for.
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';

import { runExpo } from '../../scripts/expo.mjs';

/** Not in the app's own folder, where the generated project may hold hours of compiled code. */
const project = 'dist/android-project';
rmSync(project, { recursive: true, force: true });
mkdirSync(project, { recursive: true });
for (const part of ['app.config.ts', 'package.json', 'assets', 'modules', 'node_modules']) {
  symlinkSync(resolve(part), join(project, part));
}
runExpo('prebuild', project, '--platform=android', '--no-install');

const read = (path) => (existsSync(path) ? readFileSync(path, 'utf8') : '');
const all = (pattern, text) => [...text.matchAll(pattern)].map(([, found]) => found);
const problems = [];

const generated = `${project}/android/app`;
const appManifest = read(`${generated}/src/main/AndroidManifest.xml`);

function autolinked(command) {
  const options = [command, '--platform=android', '--json'];
  const autolinking = 'node_modules/.bin/expo-modules-autolinking';
  return JSON.parse(execFileSync(autolinking, options, { encoding: 'utf8' }));
}

const { dependencies } = autolinked('react-native-config');
const expoProjects = autolinked('resolve').modules.flatMap(({ projects }) => projects);
const folders = Object.values(dependencies).map(({ platforms }) => platforms.android?.sourceDir);

/** Gradle merges the manifests of all libraries into the app's. */
const manifests = folders.map((folder) => read(`${folder}/src/main/AndroidManifest.xml`));
const expoManifests = expoProjects.map(({ sourceDir }) =>
  read(`${sourceDir}/src/main/AndroidManifest.xml`),
);

// Permissions

const permission = /<uses-permission[^>]*android:name="android\.permission\.(\w+)"/g;
const removed = all(
  /<uses-permission android:name="android\.permission\.(\w+)" tools:node="remove"/g,
  appManifest,
);
const granted = new Set(
  [appManifest, ...manifests, ...expoManifests]
    .flatMap((text) => all(permission, text))
    .filter((name) => !removed.includes(name)),
);

/** "mediaProjection" needs FOREGROUND_SERVICE_MEDIA_PROJECTION, or the app ends when it starts. */
const serviceTypes = manifests
  .flatMap((text) => all(/android:foregroundServiceType="([^"]+)"/g, text))
  .flatMap((types) => types.split('|'))
  .map((type) => `FOREGROUND_SERVICE_${type.replace(/[A-Z]/g, '_$&').toUpperCase()}`);

/** What libraries ask people for while the app runs. Android refuses at once what no manifest names. */
const sourceFiles = [...folders, ...expoProjects.map(({ sourceDir }) => sourceDir)]
  .map((folder) => `${folder}/src/main`)
  .filter(existsSync)
  .flatMap((folder) => readdirSync(folder, { recursive: true }).map((file) => join(folder, file)))
  .filter((file) => /\.(kt|java)$/.test(file));
const sources = sourceFiles.map(read);
/** Without it, the mobile network's speed is unknown. */
const optional = ['READ_PHONE_STATE'];
const askedFor = sources
  .flatMap((text) => all(/Manifest\.permission\.(\w+)/g, text))
  .filter((name) => removed.includes(name) && !optional.includes(name));

const ownManifest = read('modules/phone/android/src/main/AndroidManifest.xml');
const needed = new Set([
  ...all(permission, ownManifest),
  ...serviceTypes,
  ...askedFor,
  'FOREGROUND_SERVICE',
]);
for (const name of needed) {
  if (granted.has(name)) continue;
  problems.push(
    `The app needs the permission ${name}, which app.config.ts removes or nobody asks for.`,
  );
}

// The main activity and the application

if (!dependencies.phone) problems.push('The app would be built without modules/phone.');
const inManifest = [
  'android:supportsPictureInPicture="true"',
  'android.intent.action.SEND',
  // Of a development build, as this one is.
  'android:usesCleartextTraffic="true"',
];
for (const part of inManifest) {
  if (!appManifest.includes(part)) problems.push(`The app's manifest lacks ${part}.`);
}
const mainActivity = readdirSync(`${generated}/src/main/java`, { recursive: true })
  .filter((file) => basename(file) === 'MainActivity.kt')
  .map((file) => read(`${generated}/src/main/java/${file}`));
if (!/onNewIntent[^}]*setIntent\(intent\)\s+super/.test(mainActivity[0])) {
  problems.push('What opens the app anew would get lost where Android had ended it.');
}

/** Firebase's package names activities as Android does: without the app's id, where they begin with it. */
const { 'react-native': firebase } = JSON.parse(read('firebase.json'));
const ringingScreen = 'app.orvanta.phone.ringing.RingingScreen';
const appId = 'app.orvanta';
const isNamed = [ringingScreen, ringingScreen.slice(appId.length)].every((name) =>
  firebase.android_background_activity_names.includes(name),
);
if (
  !isNamed ||
  !existsSync(
    join('modules/phone/android/src/main/java', `${ringingScreen.replaceAll('.', '/')}.kt`),
  )
) {
  problems.push('Missed calls and messages would show no notice while the phone rings.');
}

/** The features' manifests change the app's application too, unless that replaces what they say. */
const [application] = all(/<application ([^>]*)>/g, appManifest);
const [replaced = ''] = all(/tools:replace="([^"]*)"/g, application);
const features = readdirSync('modules/features', { withFileTypes: true }).filter((entry) =>
  entry.isDirectory(),
);
for (const { name } of features) {
  const [own] = all(
    /<application ([^>]*)>/g,
    read(`modules/features/${name}/src/main/AndroidManifest.xml`),
  );
  for (const setting of all(/([\w:]+)="/g, own ?? '')) {
    if (replaced.split(',').includes(setting) && application.includes(`${setting}="`)) continue;
    problems.push(`The feature ${name} sets ${setting} for the whole app.`);
  }
}

// Pictures that code looks for by their names

const pictures = ['modules/phone/android/src/main/res', `${generated}/src/main/res`]
  .flatMap((folder) => readdirSync(folder, { recursive: true }))
  .filter((file) => /^drawable/.test(file))
  .map((file) => basename(file).replace(/\..*/, ''));
const named = /getIdentifier\("(\w+)", "drawable", [\w.]*(?:getPackageName|packageName)/g;
for (const name of new Set(sources.flatMap((text) => all(named, text)))) {
  if (!pictures.includes(name))
    problems.push(`The app has no picture "${name}" for a notification.`);
}

// Classes that only the app's build brings together

/** Gradle writes it. */
const generatedClass = 'com.facebook.react.PackageList';
const hosts = read(
  'modules/phone/android/src/main/java/app/orvanta/phone/features/FeatureHosts.kt',
);
for (const name of all(/"((?:com|expo|io)\.[\w.]+)"/g, hosts)) {
  const path = `/${name.replaceAll('.', '/')}`;
  if (name === generatedClass || sourceFiles.some((file) => file.includes(path))) continue;
  problems.push(`No library has ${name}, which features leave out or change.`);
}

// The build

const buildFile = read(`${generated}/build.gradle`);
for (const path of all(/apply from: '([^']+)'/g, buildFile)) {
  if (!existsSync(join(generated, path))) problems.push(`Gradle would not find ${path}.`);
}

/** The task that builds the app's script, as React Native names it. */
const plugin =
  'node_modules/@react-native/gradle-plugin/react-native-gradle-plugin/src/main/kotlin';
const [task = ''] = all(
  /register\("(createBundle[^"]*)"/g,
  read(`${plugin}/com/facebook/react/TaskConfiguration.kt`),
);
const [ordered = ''] = all(/==~ \/(.+?)\/ \}/g, read('modules/features/app.gradle'));
const isOrdered = new RegExp(`^${ordered}$`).test(task.replace(/\$\{\w+\}/, 'Release'));
if (!isOrdered || !buildFile.includes('modules/features/app.gradle')) {
  problems.push("The app's script would be built while the features' scripts are written.");
}

for (const path of ['modules/features/app.gradle', 'modules/phone/android/build.gradle']) {
  if (read(path).includes("include '.env*'")) continue;
  problems.push(`${path} would keep a script with the settings of an earlier build.`);
}

for (const problem of problems) console.error(problem);
console.log(`${needed.size} permissions checked, ${problems.length} problems`);
process.exitCode = problems.length ? 1 : 0;
