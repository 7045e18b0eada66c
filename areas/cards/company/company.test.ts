/*
 * Checks how a company's details become a card, and how profile fields are taken over and edited.
 * The card cases build a whole document from the defaults plus a few changes, then compare
 * positions, sizes and fills, or the start of an error. They pin exact coordinates, so moving a
 * line in the layout means changing the numbers here too. The profile case is one chain, in which
 * each step works on the fields that an earlier one returned.
 */
import { checkCardDocument } from '@/contract/cards/checkDocument';
import type { CardSide } from '@/contract/cards/document';
import {
  BCG_DEFAULT_BUSINESS_DETAILS,
  type BcgAdditionalField,
  type BcgBusinessDetails,
  validateCardContact,
} from './details';
import {
  importApprovedFields,
  manualFieldEdit,
  pendingProfileChanges,
  safeProfileCandidates,
  visibleCardFields,
} from './profileImport';
import { createStructuredBusinessCard, createUploadedCardShell } from './structuredCard';

/**
 * With these three the defaults already make a valid card, so a case names just what it is about.
 */
const known = { company: 'Okafor', name: 'Ngozi Okafor', position: 'Designer' };
const build = (details: Partial<BcgBusinessDetails>) =>
  createStructuredBusinessCard({ ...BCG_DEFAULT_BUSINESS_DETAILS, ...known, ...details });

const extra = (id: number, more: Partial<BcgAdditionalField>): BcgAdditionalField => ({
  id: `extra-${id}`,
  kind: 'social',
  label: '',
  value: '@okafor',
  visible: true,
  icon: 'none',
  ...more,
});
/**
 * The place goes into the id, so these entries differ and don't trip the check for unique ids.
 */
const extras = (count: number, more: Partial<BcgAdditionalField> = {}) =>
  Array.from({ length: count }, (_, place) => extra(place, more));

/**
 * Flattens a side to one string per element: text, x, y and size for words, x and y alone for
 * shapes. The order is that in which the elements were added.
 */
const linesOf = (details: Partial<BcgBusinessDetails>, side: CardSide) =>
  build(details).faces[side].elements.map((element) => {
    const { x, y } = element;
    return element.kind === 'text' ? `${element.text} ${x} ${y} ${element.fontSize}` : `${x} ${y}`;
  });

test('details stand in their places, and nothing stands for those that are missing', () => {
  const document = build({});
  expect(checkCardDocument(document)).toEqual(document);
  expect(document).toMatchObject({ title: 'Okafor — Business Card', cardType: 'corporate' });
  expect(document.faces.front).toMatchObject({ background: '#102B48', accentColor: '#E9BB68' });
  // The last entry is the bar under the name, 60 below its base line: 320 + 60 = 380.
  expect(linesOf({}, 'front')).toEqual([
    'Okafor 245 161 35',
    'Ngozi Okafor 72 320 44',
    'Designer 74 358 26',
    '72 380',
  ]);
  expect(linesOf({}, 'back')).toEqual(['WHAT WE DO 78 105 32', '78 129']);
});

test('the back lists services, then other lines, above the slogan', () => {
  const extraFields = [extra(1, { kind: 'custom', label: 'Awards', value: 'Two' })];
  const back = {
    services: 'Lace\r\n\n Suits ',
    extraFields,
    slogan: 'Made to last',
    sloganSize: 40,
  };
  // The first two elements, the heading and its bar, are cut off. Lines stand 53 apart, so the
  // extra one follows two services at 185 + 2 × 53 = 291, and the slogan's size of 40 is held down
  // to 30.
  expect(linesOf(back, 'back').slice(2)).toEqual([
    '• Lace 85 185 27',
    '• Suits 85 238 27',
    'Awards: Two 85 291 23',
    '78 509',
    'Made to last 525 560 30',
  ]);
});

// The cases also show what hiding doesn't excuse: thirteen hidden extras are still too many, and a
// hidden email must still have the right form. Six services and one expertise line fit their own
// limits but make seven together.
test.each<[string, Partial<BcgBusinessDetails>]>([
  ['Choose between one and five valid', { colours: ['#12345'] }],
  ['up to 12 additional', { extraFields: extras(13, { visible: false }) }],
  ['needs a unique identity', { extraFields: [extra(1, {}), extra(1, {})] }],
  ['field is too long', { extraFields: extras(1, { label: 'x'.repeat(36) }) }],
  ['additional contact format', { extraFields: extras(1, { kind: 'phone', value: 'none' }) }],
  ['Phone, email or website format', { email: 'none', hiddenFields: ['email'] }],
  ['Select at least two colours', { colours: ['#102B48'], colourArrangement: 'gradient' }],
  ['up to three extra visible contacts', { extraFields: extras(4) }],
  ['up to six service lines', { services: 'a\nb\nc\nd\ne\nf\ng' }],
  [
    'within six lines',
    { services: 'a\nb\nc\nd\ne\nf', extraFields: extras(1, { kind: 'expertise' }) },
  ],
])('refuses with "%s"', (message, details) => {
  expect(() => build(details)).toThrow(message);
});

test('hidden fields are not printed', () => {
  // Four visible extras would be refused on the front, so this also shows that hidden ones don't
  // count there.
  const details = { phone: '+234 803 555 0101', extraFields: extras(4, { visible: false }) };
  expect(linesOf({ ...details, hiddenFields: ['phone'] }, 'front')).toEqual(linesOf({}, 'front'));
});

test.each(['solid', 'mixed', 'sectional'] as const)('%s colours print as chosen', (arrangement) => {
  const colours = ['#E53935', '#FFEB3B', '#43A047'];
  const { front } = build({ colours, colourArrangement: arrangement }).faces;
  const fills = front.elements.flatMap((element) => (element.kind === 'shape' ? element.fill : []));
  // The comparison runs from paint to choice: whatever fill is found must be a chosen colour, but
  // a chosen colour may go unpainted.
  expect([...colours, '']).toEqual(expect.arrayContaining([front.background, ...fills]));
  expect(front.background).toBe(colours[0]);
});

test('bands reach over the whole card', () => {
  const colours = ['#102b48', '#123456', '#234567'];
  // Bands are added before the words, so they are the first three elements. 600 / 3 puts the edges
  // at 200 and 400, where this side has no text, and each band is half a pixel higher than its
  // share.
  const bands = build({ colours, colourArrangement: 'sectional' }).faces.back.elements.slice(0, 3);
  expect(bands).toMatchObject([
    { y: 0, height: 200.5, fill: '#102B48' },
    { y: 200, height: 200.5, fill: '#123456' },
    { y: 400, height: 200.5, fill: '#234567' },
  ]);
});

test.each([
  [' ', 'My Existing Business Card'],
  ['x'.repeat(100), 'x'.repeat(90)],
])('an uploaded card labelled "%s" has a title', (label, title) => {
  expect(createUploadedCardShell(label).title).toBe(title);
});

// The short phone number has six characters where seven are the least. A blank value passes, as a
// contact may be left out.
test.each<[string, string, boolean]>([
  ['phone', '+234 (80) 3555-0101', true],
  ['phone', '555010', false],
  ['email', 'ngozi@okafor.example', true],
  ['email', 'ngozi@okafor', false],
  ['website', 'okafor.example', true],
  ['website', 'HTTPS://okafor.example/cards?a=b', true],
  ['website', 'okafor', false],
  ['email', '  ', true],
])('%s "%s" is fine: %s', (kind, value, isFine) => {
  expect(validateCardContact(kind, value)).toBe(isFine);
});

test('only what the person chose of the profile gets onto the card, and can be replaced', () => {
  const owner = '0b0f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a11';
  const candidates = safeProfileCandidates({ name: ' Ngozi ' });
  // Runs the import with the same candidates each time, so that just the chosen keys and the
  // fields already there vary.
  const take = (keys: string[], fields = [] as ReturnType<typeof manualFieldEdit>) =>
    importApprovedFields(owner, 'business', fields, candidates, keys).fields;
  const taken = take(['phone', 'name']);
  // The phone was chosen too, but the profile has none, so no empty field is made for it.
  expect(taken).toMatchObject([{ key: 'name', value: 'Ngozi', origin: 'orvanta-profile' }]);
  expect(() => take(['email'])).toThrow('not authorized');
  expect(() => importApprovedFields('', 'business', [], {}, [])).toThrow('account owner');

  const changes = [{ field: 'name', oldValue: 'Ngozi', newValue: 'Ngozi O.' }];
  expect(pendingProfileChanges(taken, { name: 'Ngozi O.' })).toEqual(changes);
  const edited = manualFieldEdit(taken, 'name', ' N. Okafor ');
  expect(pendingProfileChanges(edited, { name: 'Ngozi O.' })).toEqual([]);
  // A value that the person typed counts as overridden, so importing the name again leaves it
  // alone unless replacing is asked for.
  expect(take(['name'], edited)).toEqual(edited);
  // The blank phone is kept as a field by the edit and left out here, when the visible ones are
  // picked.
  expect(visibleCardFields(manualFieldEdit(edited, 'phone', ' '))).toEqual(edited);
});
