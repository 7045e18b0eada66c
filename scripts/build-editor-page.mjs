// Builds the rich text editor's page into one string, which the app loads when needed.
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { build } from 'esbuild';

const folder = 'areas/richText/editorPage';
/** Not in the repository. Its types are in `html.d.ts` next to it. */
const output = `${folder}/html.js`;

const [script, style] = await Promise.all([
  bundle('page.ts', { format: 'iife', loader: { '.css': 'text' }, target: 'chrome87' }),
  bundle('page.css', { loader: { '.woff2': 'dataurl' } }),
]);
// Only this script may run in the page, and nothing may be loaded.
const digest = createHash('sha256').update(script).digest('base64');
const policy = [
  "default-src 'none'",
  `script-src 'sha256-${digest}'`,
  "style-src 'unsafe-inline'",
  'img-src data:',
  'font-src data:',
].join('; ');
const html = `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy}">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
<style>${style}</style>
</head>
<body>
<div id="editor"></div>
<script>${script}</script>
</body>
</html>
`;
writeWhenChanged(`export const ORVANTA_RICH_EDITOR_HTML = ${JSON.stringify(html)};\n`);

async function bundle(entry, options) {
  const { outputFiles } = await build({
    entryPoints: [`${folder}/${entry}`],
    bundle: true,
    minify: true,
    write: false,
    define: { 'process.env.NODE_ENV': '"production"' },
    ...options,
  });
  // These would end the surrounding element.
  return outputFiles[0].text.trim().replace(/<\/(script|style)/gi, '<\\/$1');
}

/** Atomic, as other builds may be reading it. */
function writeWhenChanged(text) {
  if (existsSync(output) && readFileSync(output, 'utf8') === text) return;
  const unfinished = `${output}.${process.pid}`;
  writeFileSync(unfinished, text);
  renameSync(unfinished, output);
}
