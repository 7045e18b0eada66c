/*
 * Exercises the card functions of ./cards and ./images as a signed-up person would use them, from
 * templates and editing steps to saving, downloading and archiving. Most editing tests go through
 * openCard, which creates a card and carries the newest session from one step to the next. They
 * share one phone, so its cards pile up from test to test; a second phone appears where ownership
 * matters.
 */
import { createPhone } from '@/backend/testing/phone';
import { signUpPerson } from '@/backend/testing/server';
import type { BcgCardElement, BcgCardFace, CardSide } from '@/contract/cards/document';
import type { BcgEditorOperation, BcgEditorSession } from '@/contract/cards/editor';
import { blockingWarnings } from '@/contract/cards/records';
import { BCG_DEFAULT_BUSINESS_DETAILS, type BcgBusinessDetails } from '../company/details';
import { createStructuredBusinessCard } from '../company/structuredCard';
import { BCG_TEMPLATES } from '../templates/catalogue';
import { createBcgTemplate } from '../templates/createTemplate';

const contact = {
  name: 'Ngozi Okafor',
  role: 'Fashion designer',
  company: 'Okafor Atelier',
  phone: '+234 803 555 0101',
  email: 'ngozi@okafor.example',
  website: 'okafor.example',
  tagline: 'Made to measure, made to last.',
};

/** A red square. */
const logo =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAQAAAAECAMAAACeL25MAAAAA1BMVEXAICCYP6/wAAAAC0lEQVQI12NgwAQAABQAAeWGsEoAAAAASUVORK5CYII=';

/**
 * Each call signs up another person, so two phones have two accounts.
 */
async function openPhone() {
  const person = await signUpPerson('Ngozi');
  // The modules are required inside the callback, so they load when createPhone calls it and not
  // when the tests start. The casts give them their types back.
  const modules = await createPhone(person, () => ({
    ...(require('./cards') as typeof import('./cards')),
    ...(require('./images') as typeof import('./images')),
  }));
  return { ...person, ...modules };
}

type Phone = Awaited<ReturnType<typeof openPhone>>;

/**
 * The entry at the cursor is the current state of the card; entries after it are steps that were
 * undone. The cast hides a missing document, which then shows up as a failure in the test that
 * reads the face.
 */
const faceOf = ({ history, cursor }: BcgEditorSession, side: CardSide = 'front') =>
  history[cursor]?.document?.faces[side] as BcgCardFace;

/** One card that is edited step by step. */
async function openCard(phone: Phone, document = createBcgTemplate('blank')) {
  const { card } = await phone.createCard(document);
  let { session } = await phone.editor(card.id);
  return {
    card,
    // The session and the face are functions because run replaces the session. A value taken at
    // the start would keep showing the card before its first step.
    session: () => session,
    face: (side?: CardSide) => faceOf(session, side),
    async run(operation: BcgEditorOperation) {
      // The step carries the revision of the last session, so steps have to be awaited one after
      // another. If the server refuses one, the assignment never happens and the next step
      // continues from the last good session. The outer parentheses keep the opening brace from
      // being read as a block.
      ({ session } = await phone.step(card.id, session.editRevision, operation));
      return faceOf(session);
    },
  };
}

let phone: Phone;
beforeAll(async () => {
  phone = await openPhone();
});

/**
 * Blocking warnings come first and placeholder recommendations after them, an order that the exact
 * list in a later test relies on. Other warnings and recommendations are left out.
 */
const problemsOf = async (document: Parameters<Phone['createCard']>[0]) => {
  const { card } = await phone.createCard(document);
  const { warnings = [], recommendations = [] } = await phone.analyze(card.id);
  const placeholders = recommendations.filter(({ code }) => code === 'REPLACE_PLACEHOLDER');
  const blocking = warnings.filter(({ code }) => blockingWarnings.includes(code));
  return [...blocking, ...placeholders].map(({ detail }) => detail);
};

test.each(BCG_TEMPLATES)('$name is ready to be shown once it has details', async ({ id }) => {
  expect(await problemsOf(createBcgTemplate(id, contact))).toEqual([]);
});

/**
 * Later entries win: the defaults are overwritten by the contact, and both by the fields written
 * out here.
 */
const company: BcgBusinessDetails = {
  ...BCG_DEFAULT_BUSINESS_DETAILS,
  ...contact,
  position: 'Designer',
  registration: 'RC 123456',
  services: 'Bridal wear\nSuits\nLace\nAso-oke\nAlterations\nFittings at home',
  slogan: contact.tagline,
};

// Each row names just the details it changes; they are spread last over company, so the rest stays
// equal between the cases.
test.each<Partial<BcgBusinessDetails>>([
  { companyPlacement: 'same-row' },
  { companyPlacement: 'under-logo', colourArrangement: 'gradient' },
  { companyPlacement: 'left', colourArrangement: 'mixed' },
  { companyPlacement: 'center', colourArrangement: 'sectional' },
  { companyPlacement: 'right', colours: ['#FFFFFF', '#7C9AAE'], colourArrangement: 'gradient' },
  { colours: ['#3282B8'] },
])('a company card with %j is, too', async (details) => {
  expect(await problemsOf(createStructuredBusinessCard({ ...company, ...details }))).toEqual([]);
});

test('the check finds what nobody could read', async () => {
  const document = createBcgTemplate('minimalist-paper', { ...contact, company: 'YOUR COMPANY' });
  // The first two texts of this template are expected to be the company and the name, as the
  // messages below show.
  const [words, name] = document.faces.front.elements.filter(({ kind }) => kind === 'text');
  // The document is changed in place before it is sent. If a text were missing, the empty object
  // would take the change and the expected messages would not come.
  Object.assign(words ?? {}, { color: '#FFFFFF' });
  Object.assign(name ?? {}, { x: 900, y: 310 });
  // The placeholder stands last and twice, since problemsOf puts recommendations after warnings
  // and does not merge equal ones.
  expect(await problemsOf(document)).toEqual([
    '“YOUR COMPANY” on the front is hard to read on its background.',
    '“Ngozi Okafor” runs off the front.',
    'Replace “YOUR COMPANY” with your own words.',
    'Replace “YOUR COMPANY” with your own words.',
  ]);
});

const box = { x: 100, y: 100, width: 200, height: 100 };
const rect = { action: 'add-shape', side: 'front', shape: 'rect', fill: '#EDBD69' } as const;

test('objects are added, moved, arranged and taken away', async () => {
  const { run, face } = await openCard(phone);
  const side = 'front';
  // It looks the id up at the time of the call, so after a reorder the same place can give another
  // object.
  const idAt = (place: number) => face().elements[place]?.id ?? '';
  // The objects are added in a fixed order that the places below rely on: two rectangles at 0 and
  // 1, the text at 2 and the ink at 3.
  await run({ ...rect, ...box });
  await run({ ...rect, ...box, x: 500, y: 300 });
  const words = { text: 'Hello', x: 60, y: 60, color: '#172A49', fontSize: 32 };
  await run({ action: 'add-text', side, ...words });
  const strokes: [number, number][][] = [
    [
      [0, 0],
      [1, 1],
    ],
  ];
  await run({ action: 'add-ink', side, ...box, strokes, inkColor: '#172A49', strokeWidth: 4 });
  const elementIds = [idAt(0), idAt(1)];
  // Reads the corners of the two rectangles alone; the text and the ink are not part of these
  // steps.
  const places = () =>
    face()
      .elements.slice(0, 2)
      .map(({ x, y }) => [x, y]);

  // 100 + 13 = 113 and 100 - 4 = 96; the second rectangle moves by the same amount, from 500, 300
  // to 513, 296.
  await run({ action: 'drag', side, elementIds, dx: 13, dy: -4 });
  expect(places()).toEqual([
    [113, 96],
    [513, 296],
  ]);
  // Each corner goes to the nearest multiple of 25: 113 to 125, 96 to 100, 513 to 525 and 296 to
  // 300.
  await run({ action: 'snap', side, elementIds, gridSize: 25 });
  expect(places()).toEqual([
    [125, 100],
    [525, 300],
  ]);
  // The rightmost edge is 525 + 200 = 725. Both rectangles are 200 wide, so both get x = 525, and
  // y stays.
  await run({ action: 'align', side, elementIds, edge: 'right' });
  expect(places()).toEqual([
    [525, 100],
    [525, 300],
  ]);
  // Together they reach from y = 100 to 300 + 100 = 400, with the middle at 250. Half the height
  // of 100 is taken off, which gives y = 200 for both.
  await run({ action: 'align', side, elementIds, edge: 'middle' });
  expect(places()).toEqual([
    [525, 200],
    [525, 200],
  ]);

  // The copy is put at the end of the elements and 20 further in both directions: 525 becomes 545,
  // and 200 becomes 220.
  await run({ action: 'duplicate', side, elementIds: [idAt(0)] });
  expect(face().elements.at(-1)).toMatchObject({ x: 545, y: 220, fill: '#EDBD69' });
  // This moves the second rectangle to 525 + 300 = 825, so that the copy at 545 lies between the
  // two others.
  await run({ action: 'drag', side, elementIds: [idAt(1)], dx: 300, dy: 0 });
  const three = [idAt(0), idAt(1), face().elements.at(-1)?.id ?? ''];
  // The outer two stay at 525 and 825. With equal widths the one between them goes halfway, to
  // (525 + 825) / 2 = 675.
  await run({ action: 'distribute', side, elementIds: three, axis: 'horizontal' });
  expect(face().elements.at(-1)?.x).toBe(675);

  await run({ action: 'resize', side, elementId: idAt(0), width: 50, height: 40 });
  // A rotation above the range is held at 360 and not wrapped round to 40.
  await run({ action: 'rotate', side, elementId: idAt(0), rotation: 400 });
  expect(face().elements[0]).toMatchObject({ width: 50, height: 40, rotation: 360 });
  // Resizing a text changes its font size, here from 32 to 64; the height of 83.2 is 1.3 × 64.
  await run({ action: 'resize', side, elementId: idAt(2), width: 99, height: 83.2 });
  expect(face().elements[2]).toMatchObject({ fontSize: 64 });

  const shadow = { dx: 6, dy: 6, blur: 4, color: '#000000', opacity: 0.5 };
  // The id is kept because the reorder below moves this object, after which idAt(1) would name
  // another one.
  const elementId = idAt(1);
  await run({ action: 'update-element', side, elementId, patch: { shadow, radius: 8 } });
  // Null in a patch takes the property away, while one that the patch leaves out stays: the shadow
  // goes, and the radius of 8 is kept.
  await run({ action: 'update-element', side, elementId, patch: { shadow: null } });
  expect(face().elements[1]).toMatchObject({ radius: 8 });
  expect(face().elements[1]?.shadow).toBeUndefined();

  await run({ action: 'reorder', side, elementId, toIndex: 0 });
  expect(idAt(0)).toBe(elementId);
  await run({ action: 'remove', side, elementId });
  expect(face().elements.map(({ id }) => id)).not.toContain(elementId);
});

test('what is locked stays where it is, and the others move', async () => {
  const { run, face } = await openCard(phone);
  const side = 'front';
  await run({ ...rect, ...box });
  await run({ ...rect, ...box, x: 400 });
  const [held, free] = face().elements.map(({ id }) => id) as [string, string];
  await run({ action: 'set-locked', side, elementId: held, locked: true });
  // In a mixed selection the locked object is passed over without an error: it stays at 100 while
  // the free one goes from 400 to 410.
  await run({ action: 'drag', side, elementIds: [held, free], dx: 10, dy: 0 });
  expect(face().elements.map(({ x }) => x)).toEqual([100, 410]);
  // With nothing but locked objects the step is refused instead of doing nothing.
  await expect(run({ action: 'drag', side, elementIds: [held], dx: 10, dy: 0 })).rejects.toThrow(
    'locked',
  );
  const layerId = face().layers[0]?.id ?? '';
  // The free object is not locked itself, so the refusal that follows comes from its layer.
  await run({ action: 'set-layer-locked', side, layerId, locked: true });
  await expect(run({ action: 'rotate', side, elementId: free, rotation: 15 })).rejects.toThrow(
    'locked',
  );
});

test('layers and groups hold objects together', async () => {
  const { run, face } = await openCard(phone);
  const side = 'front';
  await run({ ...rect, ...box });
  await run({ ...rect, ...box, x: 400 });
  const elementIds = face().elements.map(({ id }) => id);
  const [elementId = ''] = elementIds;
  await run({ action: 'group-elements', side, elementIds, name: 'Object group' });
  const groupId = face().groups[0]?.id ?? '';
  expect(face().elements.map((element) => element.groupId)).toEqual([groupId, groupId]);
  // Ungrouping takes away the group and leaves the objects, which the rest of the test still uses.
  await run({ action: 'ungroup-elements', side, groupId });
  expect(face().groups).toEqual([]);

  await run({ action: 'create-layer', side, name: 'New layer' });
  // The new layer comes after the first one, which is why the reorder to index 0 below has
  // something to change.
  const [base = '', upper = ''] = face().layers.map(({ id }) => id);
  await run({ action: 'move-to-layer', side, elementId, layerId: upper });
  await run({ action: 'reorder-layer', side, layerId: upper, toIndex: 0 });
  await run({ action: 'set-layer-visible', side, layerId: upper, visible: false });
  await run({ action: 'set-visible', side, elementId, visible: false });
  expect(face().layers.map(({ id, visible }) => [id, visible])).toEqual([
    [upper, false],
    [base, true],
  ]);
  // The object that was moved to this layer is not deleted with it but goes to the one that
  // remains.
  await run({ action: 'delete-layer', side, layerId: upper });
  expect(face().elements.map(({ layerId }) => layerId)).toEqual([base, base]);
  // A side has to keep at least one layer, so the last one can't be deleted.
  await expect(run({ action: 'delete-layer', side, layerId: base })).rejects.toThrow('one layer');
});

test('a side has its own background, and can become a copy of the other', async () => {
  const { run, face } = await openCard(phone, createBcgTemplate('signature-navy', contact));
  const side = 'back';
  const stop = { color: '#07152C', opacity: 1 };
  const stops = [
    { ...stop, offset: 0 },
    { ...stop, offset: 1 },
  ];
  const design = { type: 'radial', angle: 0, stops } as const;
  const pattern = { type: 'waves', color: '#EDBD69', size: 40, opacity: 0.35 } as const;
  await run({ action: 'set-background-design', side, design });
  await run({ action: 'set-pattern-design', side, design: pattern });
  await run({ action: 'set-background-opacity', side, opacity: 0.5 });
  await run({ action: 'set-accent-color', side, color: '#EDBD69' });
  expect(face(side)).toMatchObject({ backgroundDesign: design, patternDesign: pattern });
  // A plain colour replaces the gradient but not the opacity, which is still 0.5 below. The
  // pattern is separate and needs its own step to go.
  await run({ action: 'set-background', side, color: '#FFFFFF' });
  await run({ action: 'clear-pattern-design', side });
  const { backgroundDesign, patternDesign, ...plain } = face(side);
  expect([backgroundDesign, patternDesign]).toEqual([undefined, undefined]);
  expect(plain).toMatchObject({ background: '#FFFFFF', backgroundOpacity: 0.5 });

  // The side is the one that is overwritten, and fromSide is the source. The back has been changed
  // by now, and confirmReplace agrees to losing that.
  await run({ action: 'duplicate-side', side, fromSide: 'front', confirmReplace: true });
  // Ids and layer ids are blanked before comparing, so that two sides with the same content count
  // as equal although their ids differ.
  const contentOf = ({ elements }: BcgCardFace) =>
    elements.map((element) => ({ ...element, id: '', layerId: '' }));
  expect(contentOf(face(side))).toEqual(contentOf(face('front')));
});

/**
 * Looks at the element's x and y alone, without its width or height. Zero is inside, while the
 * full width or height is outside.
 */
const insideOf = (width: number, height: number) => (element: BcgCardElement) =>
  element.x >= 0 && element.y >= 0 && element.x < width && element.y < height;

test('another size or orientation keeps everything on the card, there and back', async () => {
  const document = createBcgTemplate('signature-navy', contact);
  const { run, face } = await openCard(phone, document);
  // Returning an empty array for anything but a text makes flatMap leave it out, so the places in
  // this list count texts and not elements.
  const sizes = () =>
    face().elements.flatMap((element) => (element.kind === 'text' ? element.fontSize : []));
  const before = sizes();
  await run({ action: 'set-dimensions', width: 2100, height: 1200 });
  // Both measures double, from 1050 by 600 to 2100 by 1200, so each font size has to double as
  // well.
  expect(sizes()).toEqual(before.map((size) => size * 2));
  await run({ action: 'set-dimensions', width: 1050, height: 600 });
  // Portrait swaps the measures, so the bounds checked next are 600 by 1050.
  await run({ action: 'set-orientation', orientation: 'portrait' });
  expect(face().elements.every(insideOf(600, 1050))).toBe(true);
  await run({ action: 'set-orientation', orientation: 'landscape' });
  expect(face().elements.every(insideOf(1050, 600))).toBe(true);
  for (const [place, size] of sizes().entries()) {
    // One decimal place allows a difference below 0.05, so a size may drift by almost 5 percent on
    // the way there and back. A text that was not there before gives a division by 0, and the
    // check fails.
    expect(size / (before[place] ?? 0)).toBeCloseTo(1, 1);
  }
  await expect(run({ action: 'set-dimensions', width: 99, height: 600 })).rejects.toThrow('valid');
});

test('steps can be undone until another change follows', async () => {
  const { run, session } = await openCard(phone);
  const title = () => session().history[session().cursor]?.document?.title;
  // A title of 120 characters is cut to 100 and not refused.
  await run({ action: 'set-title', title: 'x'.repeat(120) });
  expect(title()).toHaveLength(100);
  await run({ action: 'set-title', title: 'Second' });
  expect(session().dirty).toBe(true);
  // Two changes were made, so two undos lead back to the start at cursor 0, where nothing differs
  // from the saved card and dirty is false.
  await run({ action: 'undo' });
  await run({ action: 'undo' });
  expect(session()).toMatchObject({ cursor: 0, dirty: false });
  await run({ action: 'redo' });
  // The redo has led to the first title. A new change there drops "Second", so the history holds
  // the start, the long title and "Third", and nothing is left to redo.
  await run({ action: 'set-title', title: 'Third' });
  expect([title(), session().history.length]).toEqual(['Third', 3]);
  await expect(run({ action: 'redo' })).rejects.toThrow('nothing to redo');
  // With the 3 entries from before this would make 53. The history keeps 50, so the cursor ends at
  // 49, the last place.
  for (let step = 0; step < 50; step++) await run({ action: 'set-title', title: `Step ${step}` });
  expect(session()).toMatchObject({ cursor: 49, history: { length: 50 } });
});

test('a copy goes to the other side, whatever the phone says that was copied', async () => {
  const { run, face } = await openCard(phone);
  // Nothing has been copied in this session yet, so the paste is refused.
  await expect(run({ action: 'paste', side: 'back' })).rejects.toThrow('Copy an object first');
  await run({ ...rect, ...box });
  await run({ action: 'copy', side: 'front', elementIds: [face().elements[0]?.id ?? ''] });
  // The step sends a clipboard of its own with a made-up kind. The back still gets the rectangle
  // copied before, at the same place and without the shift that duplicate adds.
  await run({ action: 'paste', side: 'back', clipboard: [{ kind: 'script' }] });
  expect(face('back').elements).toMatchObject([{ kind: 'shape', ...box }]);
});

test('pictures belong to their owner, and give their colours to the card', async () => {
  const { card, run, face } = await openCard(phone);
  const assetId = await phone.upload(card.id, logo, 'image/png');
  // The step is kept as a value because the stranger tries the very same one at the end.
  const picture = { action: 'add-image', side: 'front', ...box, assetId } as const;
  await run(picture);
  expect(face().elements).toMatchObject([{ kind: 'image', assetId }]);
  // The picture comes back byte for byte, with the type it was uploaded as.
  expect(await phone.imageDataUri(assetId)).toBe(logo);
  expect((await phone.assetPalette(assetId)).suggested).toMatchObject({ text: '#FFFFFF' });
  // The bytes are those of a PNG, so naming them a JPEG is refused.
  await expect(phone.upload(card.id, logo, 'image/jpeg')).rejects.toThrow('not a picture');

  const stranger = await openPhone();
  await expect(stranger.imageDataUri(assetId)).rejects.toThrow('not found');
  await expect(stranger.editor(card.id)).rejects.toThrow('not found');
  // The stranger's own card can be edited, so the refusal that follows is about the picture. It
  // says "not found", just as for the card, and doesn't tell that the picture exists.
  const theirs = await openCard(stranger);
  await expect(theirs.run(picture)).rejects.toThrow('not found');
});

test('a saved card is a new version, can be had as a file, copied and archived', async () => {
  const { card, run, session } = await openCard(phone, createBcgTemplate('luxury-onyx', contact));
  await run({ action: 'set-title', title: 'Okafor' });
  // Saving takes the revision of the session it is meant for. It raises the version from 1 to 2,
  // and the returned session has nothing unsaved.
  const { card: saved, session: clean } = await phone.save(card.id, session().editRevision);
  expect([saved.title, saved.version, clean.dirty]).toEqual(['Okafor', 2, false]);
  // Versions are listed with the newest first.
  expect((await phone.cardVersions(card.id)).versions).toMatchObject([
    { version: 2, title: 'Okafor' },
    { version: 1 },
  ]);
  await phone.renameCard(saved, ' Atelier ');
  // The copy does not take over the version count: it starts as a draft at version 1.
  const { card: copy } = await phone.duplicateCard(card.id, 'Atelier Variant');
  expect(copy).toMatchObject({ status: 'draft', version: 1, title: 'Atelier Variant' });

  const png = Buffer.from(await phone.download(card.id, 'png', 'back'));
  // In a PNG, 8 bytes of signature and 8 of chunk length and type come first, so the width is at
  // byte 16 and the height at 20, both big-endian.
  expect([png.readUInt32BE(16), png.readUInt32BE(20)]).toEqual([1050, 600]);
  // Latin-1 turns each byte into one character, so the search also works across the binary parts
  // of the PDF. The word boundary keeps "/Type /Pages" out of the count, which leaves one match
  // for each side.
  const pdf = Buffer.from(await phone.download(card.id, 'pdf', 'both')).toString('latin1');
  expect(pdf.match(/\/Type \/Page\b/g)).toHaveLength(2);

  // Renaming has raised the version to 3, so the saved card with its version 2 is out of date and
  // gets refused. The next line gives the current number.
  await expect(phone.archiveCard(saved)).rejects.toThrow('another phone');
  await phone.archiveCard({ ...saved, version: 3 });
  const { cards = [] } = await phone.listCards();
  // The copy is the latest card and comes first in a list that also holds the cards of earlier
  // tests.
  expect(cards[0]?.id).toBe(copy.id);
  expect(cards.map(({ id }) => id)).not.toContain(card.id);
});
