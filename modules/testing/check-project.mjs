// Generates the Android project, and checks that Android will allow what the app's services do.
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { join, resolve } from 'node:path';

import { runExpo } from '../../scripts/expo.mjs';

/** Not in the app's own folder, where the generated project may hold hours of compiled code. */
const project = 'dist/android-project';
rmSync(project, { recursive: true, force: true });
mkdirSync(project, { recursive: true });
for (const part of ['app.config.ts', 'package.json', 'assets', 'modules', 'node_modules']) {
  symlinkSync(resolve(part), join(project, part));
}
runExpo('prebuild', project, '--platform=android', '--no-install');
const appManifest = readFileSync(`${project}/android/app/src/main/AndroidManifest.xml`, 'utf8');

const autolinking = 'node_modules/.bin/expo-modules-autolinking';
const options = ['react-native-config', '--platform=android', '--json'];
const { dependencies } = JSON.parse(execFileSync(autolinking, options, { encoding: 'utf8' }));

/** Gradle merges the manifests of all libraries into the app's. */
const manifests = Object.values(dependencies)
  .map(({ platforms }) => `${platforms.android?.sourceDir}/src/main/AndroidManifest.xml`)
  .filter(existsSync)
  .map((path) => readFileSync(path, 'utf8'));

const all = (pattern, text) => [...text.matchAll(pattern)].map(([, found]) => found);
const permission = /<uses-permission[^>]*android:name="android\.permission\.(\w+)"/g;
const removed = all(
  /<uses-permission android:name="android\.permission\.(\w+)" tools:node="remove"/g,
  appManifest,
);
const granted = new Set(
  [appManifest, ...manifests]
    .flatMap((text) => all(permission, text))
    .filter((name) => !removed.includes(name)),
);

/** "mediaProjection" needs FOREGROUND_SERVICE_MEDIA_PROJECTION, or the app ends when it starts. */
const serviceTypes = manifests
  .flatMap((text) => all(/android:foregroundServiceType="([^"]+)"/g, text))
  .flatMap((types) => types.split('|'))
  .map((type) => `FOREGROUND_SERVICE_${type.replace(/[A-Z]/g, '_$&').toUpperCase()}`);

const ownManifest = readFileSync('modules/phone/android/src/main/AndroidManifest.xml', 'utf8');
const needed = new Set([...all(permission, ownManifest), ...serviceTypes, 'FOREGROUND_SERVICE']);
const problems = [...needed]
  .filter((name) => !granted.has(name))
  .map(
    (name) =>
      `The app needs the permission ${name}, which app.config.ts removes or nobody asks for.`,
  );

if (!dependencies.phone) problems.push('The app would be built without modules/phone.');
for (const part of ['android:supportsPictureInPicture="true"', 'android.intent.action.SEND']) {
  if (!appManifest.includes(part)) problems.push(`The main activity lacks ${part}.`);
}
for (const problem of problems) console.error(problem);
console.log(`${needed.size} permissions checked, ${problems.length} problems`);
process.exitCode = problems.length ? 1 : 0;
