import { ORVANTA_FONT_CATALOG, type OrvantaFont } from '../document/fonts';
import type { RichEditorSelectionState } from './messages';

const usualFont = 'Inter';

const withoutQuotes = (text: string) => text.replace(/["']/g, '');

/** What the page says of the font at the caret: perhaps several names, of which some may be known. */
export const fontTextOf = ({ fontFamily, font }: RichEditorSelectionState): string =>
  withoutQuotes(fontFamily || font || usualFont);

/** The fonts of the catalogue that a text of the page names. */
export const namedFonts = (fontText: string): OrvantaFont[] =>
  ORVANTA_FONT_CATALOG.filter(({ name }) => fontText.includes(name));

/** The first name alone. */
export const currentFontName = (state: RichEditorSelectionState): string =>
  fontTextOf({ fontFamily: state.fontFamily }).split(',')[0]?.trim() || usualFont;
