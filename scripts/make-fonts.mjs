// Generates the fonts of rich text, reduced to the letters of languages in Latin script. Needs
// packages that nothing else uses: npm install --no-save subset-font
// @expo-google-fonts/{inter,roboto,open-sans,…}; node scripts/make-fonts.mjs
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
// eslint-disable-next-line import/no-unresolved
import subsetFont from 'subset-font';

const source = 'node_modules/@expo-google-fonts';
const target = 'assets/fonts';

/** Letters with the accents of Yoruba, Igbo, Hausa and European languages, and symbols. */
const ranges = [
  [0x20, 0x7e],
  [0xa0, 0x24f],
  [0x2b0, 0x36f],
  [0x1e00, 0x1eff],
  [0x2000, 0x206f],
  // ₦ and other currencies
  [0x20a0, 0x20c0],
  [0x2116, 0x2122],
  [0x2190, 0x2193],
  [0x2212, 0x2212],
  [0x2248, 0x2265],
];
const letters = ranges
  .flatMap(([first, last]) => Array.from({ length: last - first + 1 }, (_, place) => first + place))
  .map((code) => String.fromCodePoint(code))
  .join('');

/** The first for the app, the smaller second for the editor's page. */
const formats = { ttf: 'truetype', woff2: 'woff2' };

mkdirSync(target, { recursive: true });
const copyrights = [];
let licence = '';
for (const name of readdirSync(source)) {
  const folder = join(source, name, '400Regular');
  const file = readdirSync(folder).find((each) => each.endsWith('.ttf'));
  const font = readFileSync(join(folder, file));
  for (const [ending, targetFormat] of Object.entries(formats)) {
    const options = { targetFormat, noLayoutClosure: true, noHinting: true };
    writeFileSync(join(target, `${name}.${ending}`), await subsetFont(font, letters, options));
  }
  const [copyright, ...rest] = readFileSync(join(source, name, 'LICENSE_FONT'), 'utf8').split('\n');
  copyrights.push(copyright.trim());
  licence = rest.join('\n');
}
writeFileSync(join(target, 'LICENSE.txt'), `${copyrights.join('\n')}\n${licence}`);
