// Writes the letter widths of the business cards' fonts: node scripts/measure-card-fonts.mjs. Run
// it when a font package changes; the app uses them to measure text without drawing it.
import { writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { openSync } from 'fontkit';

/**
 * ES modules have no `require`, so one is made here for its `resolve`, which looks the font
 * packages up from this script's place rather than from the working directory.
 */
const { resolve } = createRequire(import.meta.url);

const files = {
  Caveat: 'caveat/400Regular/Caveat_400Regular.ttf',
  'Caveat bold': 'caveat/700Bold/Caveat_700Bold.ttf',
  'Great Vibes': 'great-vibes/400Regular/GreatVibes_400Regular.ttf',
  Pacifico: 'pacifico/400Regular/Pacifico_400Regular.ttf',
  'Playfair Display SC': 'playfair-display-sc/400Regular/PlayfairDisplaySC_400Regular.ttf',
  'Playfair Display SC bold': 'playfair-display-sc/700Bold/PlayfairDisplaySC_700Bold.ttf',
  Share: 'share/Share_400Regular.ttf',
  'Share bold': 'share/Share_700Bold.ttf',
  Oswald: 'oswald/400Regular/Oswald_400Regular.ttf',
  'Oswald bold': 'oswald/700Bold/Oswald_700Bold.ttf',
  'Roboto Mono': 'roboto-mono/400Regular/RobotoMono_400Regular.ttf',
  'Roboto Mono bold': 'roboto-mono/700Bold/RobotoMono_700Bold.ttf',
};

/**
 * The codes 32 to 126 in order. A width's place in the written text is therefore its character's
 * code minus 32: "A", code 65, stands at 33.
 */
const printable = Array.from({ length: 95 }, (_, index) => 32 + index);

const lines = Object.entries(files).map(([name, file]) => {
  const font = openSync(resolve(`@expo-google-fonts/${file}`));
  // Fonts differ in units per em, so an advance of 1024 in a font of 2048 units becomes 500.
  const widths = printable.map((code) =>
    Math.round((font.glyphForCodePoint(code).advanceWidth * 1000) / font.unitsPerEm),
  );
  return `  '${name}':\n    '${widths.join(' ')}',`;
});

// Replaces the whole file on each run, so changes made to it by hand are lost.
writeFileSync(
  join(import.meta.dirname, '../contract/cards/text/glyphWidths.ts'),
  `/**
 * Written by scripts/measure-card-fonts.mjs: how wide each face draws the characters from the space
 * to the tilde, in thousandths of the font size.
 */
export const glyphWidths: Record<string, string> = {
${lines.join('\n')}
};
`,
);
