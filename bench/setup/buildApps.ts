import { execFileSync } from 'node:child_process';
import {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const settings = { CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };

const runExpo = (...options: string[]) =>
  execFileSync('node_modules/.bin/expo', options, {
    stdio: 'ignore',
    env: { ...process.env, ...settings, TSX_TSCONFIG_PATH: '' },
  });

const emptyPage = `<!doctype html>
<div id="root"></div>
<script src="/main.js" defer></script>
`;

/** Returns the folder with the web app. */
export function buildWebApp(): string {
  const folder = mkdtempSync(join(tmpdir(), 'orvanta-web-'));
  runExpo('export', '-p', 'web', `--output-dir=${folder}`);
  return folder;
}

/** The same with the features that open in a page of their own, such as Brovik Manager. */
export function buildWithFeatures(): string {
  execFileSync(process.execPath, ['scripts/export-web.mjs'], { stdio: 'ignore' });
  const folder = mkdtempSync(join(tmpdir(), 'orvanta-web-'));
  cpSync('dist/web', folder, { recursive: true });
  return folder;
}

/**
 * Returns the folders of the app and an empty one, both with release builds for web and Android.
 */
export function buildApps(): { app: string; empty: string } {
  const folder = mkdtempSync(join(tmpdir(), 'orvanta-bench-'));
  const [app, empty] = [join(folder, 'app'), join(folder, 'empty')];
  runExpo('export', '-p', 'web', '-p', 'android', '--no-bytecode', `--output-dir=${app}`);

  mkdirSync(join(empty, 'android'), { recursive: true });
  writeFileSync(join(empty, 'index.html'), emptyPage);
  for (const [platform, output] of [
    ['web', 'main.js'],
    ['android', 'android/main.js'],
  ]) {
    runExpo(
      'export:embed',
      `--platform=${platform}`,
      '--dev=false',
      '--entry-file=bench/setup/emptyApp.tsx',
      `--bundle-output=${join(empty, output ?? '')}`,
    );
  }
  return { app, empty };
}

/** The size of all scripts in a folder, in bytes. */
export function scriptSize(folder: string): number {
  const scripts = readdirSync(folder).filter((name) => name.endsWith('.js'));
  return scripts.reduce((sum, name) => sum + statSync(join(folder, name)).size, 0);
}

/** The bytes of the scripts that a folder's page loads. Others come later. */
export function startScriptSize(folder: string): number {
  const page = readFileSync(join(folder, 'index.html'), 'utf8');
  const scripts = [...page.matchAll(/<script src="([^"]+)"/g)].map(([, path = '']) => path);
  return scripts.reduce((sum, path) => sum + statSync(join(folder, path)).size, 0);
}
