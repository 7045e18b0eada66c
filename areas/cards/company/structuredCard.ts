/*
 * Builds a two-sided card from a company's details, at fixed places on a canvas of 1050 × 600. The
 * details are checked first, then each side gets its colour scheme, its background and bars, its
 * words, and a last pass that fits the texts. The helpers add to one shared document as they go,
 * and the order of their calls is the order of its elements. Words carry a tone instead of a
 * colour, which the scheme settles from where they stand. Limits on the number of lines are
 * checked while a side is written, so an error can come halfway and no card is returned.
 */
import type { BcgCardDocument, CardSide } from '@/contract/cards/document';
import { cardSides } from '@/contract/cards/document';
import type { Box } from '@/contract/cards/geometry';
import { addElement, createBlankDocument, type NewElement } from '../templates/blankDocument';
import { fitTexts } from '../templates/fitTexts';
import { bandEdges, cardHeight, type Scheme, schemeOf, type Tone } from './cardScheme';
import {
  type BcgAdditionalField,
  type BcgBusinessDetails,
  backKinds,
  type CompanyPlacement,
  fieldSymbols,
  frontKinds,
  type HideableField,
  mostExtraFields,
  serviceLines,
  validateCardContact,
} from './details';

const idStart = 'bc040000-0000-4040-8040-';

function normaliseBusinessColours(colours: string[]): string[] {
  // An empty list passes `every`, which is why the count is checked as well.
  const areValid = colours.every((colour) => /^#[\da-f]{6}$/i.test(colour));
  if (!areValid || colours.length < 1 || colours.length > 5) {
    throw new Error('Choose between one and five valid six-digit colours (for example #102B48).');
  }
  return colours.map((colour) => colour.toUpperCase());
}

/** Where the logo goes, on a card of 1050 × 600. */
export function companyLogoSlot(placement: CompanyPlacement): Box {
  if (placement === 'right') return { x: 820, y: 95, width: 142, height: 142 };
  if (placement === 'center') return { x: 452, y: 70, width: 146, height: 146 };
  return { x: 72, y: 84, width: 146, height: 146 };
}

/**
 * The meaning of x follows the alignment: the left end of the name by default, else its middle or
 * its right end.
 */
interface Company {
  x: number;
  y: number;
  textAlign?: 'center' | 'right';
}

/**
 * These places keep clear of companyLogoSlot. In the same row the logo ends at 72 + 146 = 218 and
 * the name starts at 245; on the right the name ends at 790, before the logo at 820.
 */
const companyPlaces: Record<CompanyPlacement, Company> = {
  'same-row': { x: 245, y: 161 },
  'under-logo': { x: 72, y: 256 },
  left: { x: 72, y: 252 },
  center: { x: 525, y: 266, textAlign: 'center' },
  right: { x: 790, y: 270, textAlign: 'right' },
};

/** Without a logo the name takes its row, from the edge that it belongs to. */
const placeWithoutLogo = ({ textAlign }: Company): Company => ({
  x: { left: 72, center: 525, right: 980 }[textAlign ?? 'left'],
  y: 161,
  textAlign,
});

/** Both sides of a company's card, or an error that says what has to change. */
export function createStructuredBusinessCard(
  details: BcgBusinessDetails,
  hasLogo = true,
): BcgCardDocument {
  const colours = normaliseBusinessColours(details.colours);
  checkContacts(details);
  // One colour is enough for a solid card. A gradient divides by the number of colours less one,
  // which would be zero.
  if (details.colourArrangement !== 'solid' && colours.length < 2) {
    throw new Error('Select at least two colours for gradient, mixed or sectional designs.');
  }
  const document = createBlankDocument();
  document.cardType = cardTypes[details.identityType];
  document.title = `${details.company.trim() || 'My Business'} — Business Card`;
  // Bands should not end in the middle of a line of text, so a sectional card is first built in
  // plain colours to learn where its lines stand. That inner call is solid and so goes no deeper.
  // The other arrangements don't use the edges.
  const plain =
    details.colourArrangement === 'sectional'
      ? createStructuredBusinessCard({ ...details, colourArrangement: 'solid' }, hasLogo)
      : document;
  for (const side of cardSides) {
    const edges = bandEdges(colours.length, plain.faces[side]);
    const scheme = schemeOf(colours, details.colourArrangement, edges);
    // Comes before the words, so that bands and bars precede them in the list of elements.
    paint(document, side, details, scheme);
    if (side === 'front') writeFront(document, details, scheme, hasLogo);
    else writeBack(document, details, scheme);
    // Waits until the side has its words, since it works on the texts in the document.
    fitTexts(document, side);
  }
  return document;
}

const cardTypes = {
  business: 'corporate',
  professional: 'professional',
  personal: 'personal',
} as const;

/**
 * Count, ids and lengths are checked for hidden extras too, but their format just for visible
 * ones. The three main contacts must be valid or blank even when they are hidden.
 */
function checkContacts(details: BcgBusinessDetails): void {
  const { extraFields, phone, email, website } = details;
  if (extraFields.length > mostExtraFields) {
    throw new Error('A card supports up to 12 additional information fields.');
  }
  const ids = new Set<string>();
  for (const { id, kind, label, value, visible } of extraFields) {
    if (!id || ids.has(id)) throw new Error('Each additional field needs a unique identity.');
    ids.add(id);
    // Measured as typed, with the spaces at both ends that are trimmed for printing.
    if (value.length > 120 || label.length > 35) {
      throw new Error('Additional card field is too long.');
    }
    const isContact = ['phone', 'email', 'website'].includes(kind);
    if (visible && isContact && !validateCardContact(kind, value)) {
      throw new Error('An additional contact format is invalid.');
    }
  }
  const contacts = Object.entries({ phone, email, website });
  if (!contacts.every(([kind, value]) => validateCardContact(kind, value))) {
    throw new Error('Phone, email or website format is invalid.');
  }
}

const add = (document: BcgCardDocument, side: CardSide, element: NewElement) =>
  addElement(document, side, idStart, element);

function bar(
  document: BcgCardDocument,
  side: CardSide,
  [x, y, width, height]: [number, number, number, number],
  fill: string,
): void {
  add(document, side, { kind: 'shape', shape: 'rect', x, y, width, height, fill });
}

function paint(
  document: BcgCardDocument,
  side: CardSide,
  { colourArrangement }: BcgBusinessDetails,
  { fills, edges, accent }: Scheme,
): void {
  const face = document.faces[side];
  face.background = fills[0] as string;
  face.accentColor = accent;
  if (colourArrangement === 'gradient') {
    // Spreads the colours evenly: three of them stand at 0, 0.5 and 1.
    const stops = fills.map((color, place) => ({
      color,
      offset: place / (fills.length - 1),
      opacity: 1,
    }));
    face.backgroundDesign = { type: 'linear', angle: 25, stops };
  }
  if (colourArrangement === 'sectional') {
    // Half a pixel more, so that nothing shines through between two bands.
    for (const [place, fill] of fills.entries()) {
      // There is one edge more than there are fills, so each band finds its top and its bottom.
      // With edges 0, 200, 400 and 600 the second band starts at 200 and is 200.5 high.
      const [top = 0, bottom = cardHeight] = edges.slice(place);
      bar(document, side, [0, top, 1050, bottom - top + 0.5], fill);
    }
  }
  if (colourArrangement === 'mixed') {
    // The lower bar ends at 578 + 22 = 600 and the strip at 1020 + 30 = 1050, flush with the card.
    // The strip needs a third colour.
    bar(document, side, [0, 0, 1050, 18], accent);
    bar(document, side, [0, 578, 1050, 22], accent);
    if (fills[2]) bar(document, side, [1020, 0, 30, 600], fills[2]);
  }
}

type TextLook = Omit<
  Extract<NewElement, { kind: 'text' }>,
  'kind' | 'text' | 'x' | 'y' | 'fontSize' | 'color'
>;
/**
 * Leaves out the colour, which can't be known before the place is: on a sectional card it depends
 * on the bands behind the line.
 */
type Words = TextLook & { tone: Tone };

function write(
  document: BcgCardDocument,
  side: CardSide,
  text: string,
  [x, y, fontSize]: [x: number, y: number, size: number],
  { tone, ...look }: Words,
  { colourOf }: Scheme,
): void {
  // Blank text adds no element, so callers can pass details that were left empty. The lines after
  // it keep their places and don't move up.
  const words = text.trim();
  if (!words) return;
  const face = { fontFamily: 'Share', fontWeight: 'normal' } as const;
  const color = colourOf(tone, y, fontSize);
  // The look is spread last, so a bold name or the slogan's own font replaces the defaults.
  add(document, side, { kind: 'text', text: words, x, y, fontSize, color, ...face, ...look });
}

const isPrinted = (kinds: readonly string[]) => (field: BcgAdditionalField) =>
  field.visible && Boolean(field.value.trim()) && kinds.includes(field.kind);

function writeFront(
  document: BcgCardDocument,
  details: BcgBusinessDetails,
  scheme: Scheme,
  hasLogo: boolean,
): void {
  // A hidden detail turns into empty text, which `write` then skips.
  const shown = (field: HideableField) =>
    details.hiddenFields.includes(field) ? '' : details[field];
  const put = (text: string, place: [number, number, number], look: Words) =>
    write(document, 'front', text, place, look, scheme);
  // A placement that is not in the table is treated as 'same-row'.
  const place = companyPlaces[details.companyPlacement] ?? companyPlaces['same-row'];
  const { x, y, textAlign } = hasLogo ? place : placeWithoutLogo(place);
  // Under the logo the company name sits lower, so the block below it moves down by 8. The lines
  // that follow are measured from here and move along.
  const nameLine = details.companyPlacement === 'under-logo' ? 328 : 320;
  put(details.company, [x, y, 35], {
    tone: 'ink',
    fontWeight: 'bold',
    ...(textAlign && { textAlign }),
  });
  put(shown('registration'), [980, 51, 16], { tone: 'muted', textAlign: 'right' });
  put(details.name, [72, nameLine, 44], { tone: 'ink', fontWeight: 'bold' });
  put(details.position, [74, nameLine + 38, 26], { tone: 'muted' });
  bar(document, 'front', [72, nameLine + 60, 860, 2], scheme.accent);
  put(shown('phone'), [74, nameLine + 103, 24], { tone: 'ink' });
  put(shown('email'), [74, nameLine + 141, 23], { tone: 'ink' });
  put(shown('website'), [74, nameLine + 179, 23], { tone: 'ink' });

  // Filtered before counting, so hidden, blank and back-side entries don't use up the three
  // places.
  const extras = details.extraFields.filter(isPrinted(frontKinds));
  if (extras.length > 3) {
    throw new Error('Select up to three extra visible contacts for the front of the card.');
  }
  // Stand in a second column beside the main contacts, 39 apart: at 425, 464 and 503 when the name
  // is at 320.
  for (const [place, { icon, value }] of extras.entries()) {
    const words = (fieldSymbols[icon] ?? '') + value.trim();
    put(words, [565, nameLine + 105 + 39 * place, 19], { tone: 'ink' });
  }
}

function writeBack(document: BcgCardDocument, details: BcgBusinessDetails, scheme: Scheme): void {
  const put = (text: string, place: [number, number, number], look: Words) =>
    write(document, 'back', text, place, look, scheme);
  const services = serviceLines(details);
  // The sum below would catch this as well, but here the message can name the services alone.
  if (services.length > 6) {
    throw new Error('The back of a card can show up to six service lines.');
  }
  const extras = details.extraFields.filter(isPrinted(backKinds));
  if (services.length + extras.length > 6) {
    throw new Error('Keep services and additional back-of-card fields within six lines.');
  }
  put('WHAT WE DO', [78, 105, 32], { tone: 'ink', fontWeight: 'bold' });
  bar(document, 'back', [78, 129, 890, 3], scheme.accent);
  // Services and extras share one run of lines. The sixth and last stands at 185 + 5 × 53 = 450,
  // above the slogan's bar at 509.
  const lineY = (place: number) => 185 + 53 * place;
  for (const [place, service] of services.entries()) {
    put(`• ${service}`, [85, lineY(place), 27], { tone: 'ink' });
  }
  // Counts on from the services, so after two of them the first extra takes the third line, at
  // 291.
  for (const [place, { label, value }] of extras.entries()) {
    const words = label ? `${label}: ${value.trim()}` : value;
    put(words, [85, lineY(services.length + place), 23], { tone: 'ink' });
  }
  // Without a slogan its bar is left out too. Whatever is added to this side regardless of the
  // slogan must come before this return.
  if (!details.slogan.trim()) return;
  bar(document, 'back', [78, 509, 890, 2], scheme.accent);
  // The size is kept from 14 to 30: 22 stays as it is, while 40 becomes 30.
  put(details.slogan, [525, 560, Math.min(30, Math.max(14, details.sloganSize))], {
    tone: 'muted',
    textAlign: 'center',
    fontFamily: details.sloganFont,
    fontStyle: details.sloganFont === 'Caveat' ? 'italic' : 'normal',
  });
}

/** An empty card for pictures of a finished one. */
export function createUploadedCardShell(label: string): BcgCardDocument {
  // The fallback is chosen after trimming, so a label of spaces gets it too; longer labels are cut
  // to 90 characters.
  const title = (label.trim() || 'My Existing Business Card').slice(0, 90);
  return { ...createBlankDocument(), title };
}
