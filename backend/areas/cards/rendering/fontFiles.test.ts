/*
 * Draws the same letters with all font files and again without the Noto and emoji ones, and
 * expects equal pictures, because a borrowed letter would make them differ.
 */
import { Resvg } from '@resvg/resvg-js';

import { BCG_CURATED_FONTS } from '../../../../contract/cards/fonts';
import { fontFiles, letteringOf } from './fontFiles';

const letters = 'ọẹṣịụṅńǹɓɗƙƴ ỌẸṢỊỤṄŃǸƁƊƘƳ ọ́ẹ̀ụ̄m̀ ₦';

function drawn(family: string, isBold: boolean, files: string[]): Buffer {
  const { fontFamily, fontWeight } = letteringOf(family, isBold);
  const look = `y="40" font-size="20" font-family="${fontFamily}" font-weight="${fontWeight}"`;
  const size = 'width="600" height="60"';
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" ${size}><text ${look}>${letters}</text></svg>`;
  // With system fonts on, a face installed on the machine could fill the gap in both pictures and
  // hide it.
  return new Resvg(drawing, { font: { fontFiles: files, loadSystemFonts: false } })
    .render()
    .asPng();
}

test.each(BCG_CURATED_FONTS)('$family has the letters of Nigerian names itself', ({ family }) => {
  const withoutHelp = fontFiles.filter((file) => !/noto|emoji/i.test(file));
  for (const isBold of [false, true]) {
    const picture = drawn(family, isBold, fontFiles);
    expect(picture.equals(drawn(family, isBold, withoutHelp))).toBe(true);
  }
});
