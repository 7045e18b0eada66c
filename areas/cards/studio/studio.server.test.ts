/*
 * Plays the studio through as its screen would, with one or two phones signed in to a test
 * backend. Each test signs up a new person, opens a studio, calls the screen's functions and then
 * reads the store. The cases centre on what goes wrong between phone and server: outdated designs,
 * overlapping changes, lost answers and failed uploads. Others cover touch, colours of new words,
 * and the way from review to publication and export.
 */
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { createPhone } from '@/backend/testing/phone';
import { type Person, signUpPerson } from '@/backend/testing/server';
import { currentDocument, currentFace } from './studio';

/**
 * Half the card's size, so a distance on this view counts double on the card.
 */
const view = { width: 525, height: 300 };

/** The studio of one phone, as its screen uses it. */
async function openStudio(person: Person) {
  // The modules are required inside the callback, so they load when createPhone calls it. Imports
  // at the top would have loaded them before that.
  const { studio, app } = await createPhone(person, () => {
    const { createStudio } = require('./studio') as typeof import('./studio');
    const { followStudio } = require('./followStudio') as typeof import('./followStudio');
    const studio = createStudio(person.id);
    // Needed for the return to the foreground, where the session is recovered, and for loading the
    // list of cards.
    followStudio(studio);
    return {
      studio,
      app: {
        ...(require('./editing') as typeof import('./editing')),
        ...(require('./library') as typeof import('./library')),
        ...(require('./typedWords') as typeof import('./typedWords')),
        ...(require('@/store/useDraft') as typeof import('@/store/useDraft')),
        ...(require('./managing') as typeof import('./managing')),
        ...(require('./checkDesign') as typeof import('./checkDesign')),
        ...(require('./creation') as typeof import('./creation')),
        ...(require('./touch') as typeof import('./touch')),
        ...(require('./addText') as typeof import('./addText')),
        ...(require('./artwork') as typeof import('./artwork')),
        ...(require('@/platform/storage/files') as typeof import('@/platform/storage/files')),
        ...(require('./inspector') as typeof import('./inspector')),
        ...(require('./publishing') as typeof import('./publishing')),
        ...(require('./exporting') as typeof import('./exporting')),
        ...(require('@/platform/media/fileHandOver') as typeof import('@/platform/media/fileHandOver.memory')),
        ...(require('@/base/alerts/alertBus') as typeof import('@/base/alerts/alertBus')),
        ...(require('../templates/createTemplate') as typeof import('../templates/createTemplate')),
        setAppPhase: (
          require('@/platform/app/appState') as typeof import('@/platform/app/appState.memory')
        ).setAppPhase,
        ...(require('@/navigation/cardResume') as typeof import('@/navigation/cardResume')),
      },
    };
  });
  // Kept as a function, because each call must read the state of that moment.
  const state = studio.store.getState;
  return { studio, state, ...app, title: () => currentDocument(state())?.title };
}

type Phone = Awaited<ReturnType<typeof openStudio>>;

/**
 * Gives true once the title is changed, and false when the change was refused or another one was
 * under way.
 */
const rename = ({ studio, runEditorOperation }: Phone, title: string) =>
  runEditorOperation(studio, { action: 'set-title', title });

test('two phones on one card: the slower one sees the newer design, and then goes on', async () => {
  const person = await signUpPerson('Ngozi');
  // Both phones belong to the same person, so they can open the same card.
  const [one, other] = [await openStudio(person), await openStudio(person)];
  await one.createFromTemplate(one.studio, one.createBcgTemplate());
  // The card was created on the first phone, so the second has to load the list again to find it.
  await other.studio.cards.refresh();
  const [card] = other.studio.cards.store.getState().rows;
  if (!card) throw new Error('The card is not in the list.');
  await other.openCard(other.studio, card);

  expect(await rename(one, 'From the first phone')).toBe(true);
  // The second phone still works from the design before the first rename, so it is refused and
  // gets the newest design instead. The same rename then goes through, because it now starts from
  // that design.
  expect(await rename(other, 'From the second')).toBe(false);
  expect(other.state().message).toContain('changed on another phone');
  expect(other.title()).toBe('From the first phone');
  expect(await rename(other, 'From the second')).toBe(true);

  // No element has this id. It is there to show that the recovered design empties the selection.
  one.studio.store.setState({ selection: ['any'] });
  one.setAppPhase('background');
  one.setAppPhase('active');
  // The recovery starts from the app's phase and hands the test no promise, so its message is what
  // to wait for.
  await new Promise<void>((resolve) => {
    one.studio.store.subscribe(({ message }) => message && resolve());
  });
  expect(one.state().message).toBe('Your latest private card edits have been recovered.');
  expect([one.title(), one.state().selection]).toEqual(['From the second', []]);
});

test('saving takes along what was typed and not applied, once', async () => {
  const phone = await openStudio(await signUpPerson('Ngozi'));
  const { studio, state } = phone;
  await phone.createFromTemplate(studio, phone.createBcgTemplate());
  // Reads the face anew each time, since every edit leads to another document.
  const texts = () =>
    currentFace(state())?.elements.flatMap((each) => (each.kind === 'text' ? [each] : [])) ?? [];
  const [name] = texts();
  if (!name) throw new Error('The card has no text.');
  // The second entry belongs to an element that isn't on the card. It must not keep the other
  // words from being saved.
  const typed = {
    [name.id]: { side: 'front', text: 'Ngozi Ade' },
    gone: { side: 'front', text: '' },
  };
  phone.keepDraft(phone.wordsOf(state().card?.id ?? ''), { title: 'New name', texts: typed });
  await phone.saveCard(studio);
  expect([phone.title(), texts()[0]?.text, state().session?.dirty]).toEqual([
    ...['New name', 'Ngozi Ade'],
    false,
  ]);

  // Words that were kept after the first save would be applied again here and bring 'Ngozi Ade'
  // back over the undone text.
  await phone.runEditorOperation(studio, { action: 'undo' });
  await phone.saveCard(studio);
  expect(texts()[0]?.text).toBe(name.text);
});

test('one change at a time, and none for a card that was left', async () => {
  const phone = await openStudio(await signUpPerson('Ngozi'));
  const { studio, state } = phone;
  await phone.createFromTemplate(studio, phone.createBcgTemplate());
  // Not awaited, so that the second rename comes while this one is still running. It is turned
  // away and doesn't wait for its turn.
  const first = rename(phone, 'First');
  expect(await rename(phone, 'Second')).toBe(false);
  expect(await first).toBe(true);

  // The card is closed while the rename is on its way. Its answer must neither bring the card and
  // session back nor leave a message.
  const late = rename(phone, 'Late');
  await phone.closeCard(studio);
  expect(await late).toBe(false);
  expect([state().card, state().session, state().message]).toEqual([null, null, '']);
});

test('a card opens on the side where it was left, and is saved as it shows', async () => {
  const phone = await openStudio(await signUpPerson('Ngozi'));
  const { studio, state } = phone;
  await phone.createFromTemplate(studio, phone.createBcgTemplate());
  const { card } = state();
  if (!card) throw new Error('No card is open.');
  phone.showSide(studio, 'back');
  await phone.openCard(studio, card);
  // Opening resets the side to what was remembered, and without that it would be 'front'.
  expect(state().side).toBe('back');

  // Nothing was edited, so saving makes no new revision. After the rename below it makes revision
  // 2.
  await phone.saveCard(studio);
  expect(state().message).toBe('Card design saved as revision 1.');
  await rename(phone, 'New');
  await phone.saveCard(studio);
  expect(state()).toMatchObject({ card: { version: 2, title: 'New' }, session: { dirty: false } });
  await phone.closeCard(studio);
  // A closed card must not come back at the next start.
  expect(await phone.getBcgResumeIntent(phone.studio.owner)).toBeNull();
});

test('a finger selects and moves objects, also several and those that belong together', async () => {
  const phone = await openStudio(await signUpPerson('Ngozi'));
  const { studio, state } = phone;
  await phone.createFromTemplate(studio, phone.createBcgTemplate('blank'));
  const place = { y: 100, width: 100, height: 100 };
  const rect = { ...place, shape: 'rect', fill: '#EDBD69' } as const;
  // Added one after the other, because the studio takes one change at a time. On the view they
  // begin at 50, 200 and 350, so touches at 75, 225 and 375 meet their middles.
  for (const x of [100, 400, 700]) await phone.addToSide(studio, 'add-shape', { ...rect, x });
  const ids = () => currentFace(state())?.elements.map(({ id }) => id) ?? [];
  const xs = () => currentFace(state())?.elements.map(({ x }) => x);
  const [first = '', second = '', third = ''] = ids();
  /** On half the card's size, where each of them is 50 wide. */
  const touch = (place: number) => phone.touchCard(studio, 75 + 150 * place, 75, view);
  // A new element is selected as soon as it is added.
  expect(state().selection).toEqual([third]);

  // A finger that slips by 2 still counts as a tap: it selects the first shape and moves nothing.
  await touch(0).end(2, 0);
  expect([state().selection, xs()]).toEqual([[first], [100, 400, 700]]);
  const drag = touch(1);
  drag.move(50, 0);
  // While the finger is down, only the distance on the screen is kept. The document changes at the
  // end, where 50 on the view becomes 100 on the card and takes x from 400 to 500.
  expect(state()).toMatchObject({ moving: [second], moved: { dx: 50, dy: 0 } });
  await drag.end(50, 0);
  expect([state().moving, xs()]).toEqual([[], [100, 500, 700]]);
  // This is 1000, 500 on the card, where no shape lies, so the selection is emptied.
  await phone.touchCard(studio, 500, 250, view).end(0, 0);
  expect(state().selection).toEqual([]);

  studio.store.setState({ isMulti: true });
  await touch(0).end(0, 0);
  await touch(2).end(0, 0);
  const elementIds = state().selection;
  expect(elementIds).toEqual([first, third]);
  await phone.runSideOperation(studio, 'group-elements', { elementIds, name: 'Object group' });
  // The third shape was already selected, so touching it again takes it out.
  await touch(2).end(0, 0);
  expect(state().selection).toEqual([first]);

  studio.store.setState({ isMulti: false });
  await phone.runSideOperation(studio, 'set-locked', { elementId: second, locked: true });
  // Dragging the first shape by 10 moves it by 20 on the card, and the third goes along as part of
  // the group. The locked one stays at 500.
  await touch(0).end(10, 0);
  expect(xs()).toEqual([120, 500, 720]);
  // The locked shape now covers 250 to 300 on the view, so this meets its middle.
  const held = phone.touchCard(studio, 275, 75, view);
  expect([held.isDragging, state().message]).toEqual([
    false,
    'This object or its layer is locked. Unlock it before moving.',
  ]);
});

/** A picture in dark blue. */
const night =
  'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGMQUAjAihiGlgQAcXwgAX0/l4AAAAAASUVORK5CYII=';

test('new words read on the picture that lies beneath them', async () => {
  const phone = await openStudio(await signUpPerson('Ngozi'));
  const { studio, state, files } = phone;
  await phone.createFromTemplate(studio, phone.createBcgTemplate('blank'));
  // Elements are in the order in which they were added, so the last one is the new text.
  const newest = () => currentFace(state())?.elements.at(-1);
  await phone.addText(studio);
  expect(newest()).toMatchObject({ kind: 'text', color: '#102239' });

  const image = { uri: `data:image/png;base64,${night}`, mime: 'image/png' };
  // Stored under the same address that addArtwork is given, so that the picture can be read from
  // there.
  await files.write(image.uri, Buffer.from(night, 'base64'), image.mime);
  await phone.addArtwork(studio, 'background', image);
  await phone.addText(studio);
  // The dark picture lies beneath the words now, so they turn from dark to white.
  expect(newest()).toMatchObject({ kind: 'text', color: '#FFFFFF' });

  // Its bright curves cross the place for new words, but the ground is dark.
  await phone.createFromTemplate(studio, phone.createBcgTemplate('signature-navy'));
  await phone.addText(studio);
  expect(newest()).toMatchObject({ kind: 'text', color: '#FFFFFF' });
});

test('a company card opens although its logo could not be stored', async () => {
  const phone = await openStudio(await signUpPerson('Ngozi'));
  const { studio, state } = phone;
  const { BCG_DEFAULT_BUSINESS_DETAILS } = jest.requireActual('../company/details');
  const details = { ...BCG_DEFAULT_BUSINESS_DETAILS, company: 'Okafor' };
  // Plain text that claims to be a picture, so storing it as a logo fails.
  const logo = { uri: 'data:text/plain,none', mime: 'image/png' };
  // The card counts as created all the same, and the message tells what is missing.
  expect(await phone.createCompanyCard(studio, details, logo)).toBe(true);
  expect(phone.title()).toBe('Okafor — Business Card');
  expect(state().message).toContain('the logo could not finish uploading');
});

test('what was changed after its review is reviewed again before it is published', async () => {
  const phone = await openStudio(await signUpPerson('Ngozi'));
  const { studio, state } = phone;
  const details = { name: 'Ngozi', role: 'Tailor', company: 'Okafor', phone: '+234 803 555 0101' };
  const contact = { ...details, email: 'n@okafor.example', website: '', tagline: 'Made to last.' };
  // Without contact details the template doesn't pass the review; with them, further down, it
  // does.
  await phone.createFromTemplate(studio, phone.createBcgTemplate('minimalist-paper'));
  await phone.preparePublish(studio);
  expect(state().publishPhase).toBe('review');
  expect(state().message).toMatch(/^Publishing review identified \d+ problems\./);

  await phone.createFromTemplate(studio, phone.createBcgTemplate('minimalist-paper', contact));
  await phone.preparePublish(studio);
  expect(state().publishPhase).toBe('ready');
  const asked: string[] = [];
  // Notes each question and at once presses its last button, which is the one that goes ahead.
  phone.setBrovikAlertPresenter(({ title, buttons }) => {
    asked.push(title);
    buttons.at(-1)?.onPress?.();
  });
  // Large words that begin at 900 on a card 1050 wide, which the review objects to.
  const words = { text: 'Hello', x: 900, y: 60, color: '#172A49', fontSize: 90 };
  await phone.addToSide(studio, 'add-text', words);
  await phone.confirmPublish(studio);
  // The added words made the session dirty, so confirming started a new review. It found a
  // problem, and the person was never asked.
  expect([asked, state().publishPhase, state().card?.status]).toEqual([[], 'review', 'draft']);

  await phone.runEditorOperation(studio, { action: 'undo' });
  await phone.preparePublish(studio);
  // Another change after the review, but a harmless one: the card is saved and reviewed again, and
  // then the question comes.
  await rename(phone, 'Okafor');
  // confirmPublish ends when the question is put, not when the card is published. This is set up
  // beforehand so that the end of that work can't be missed.
  const told = new Promise<void>((resolve) => {
    studio.tasks.store.subscribe(
      ({ busy }) => !busy.length && state().message.includes('published') && resolve(),
    );
  });
  await phone.confirmPublish(studio);
  await told;
  expect(asked).toEqual(['Publish business card?']);
  // The card began at version 1 and was saved with the added words, after the undo and with the
  // new title, which makes 4.
  expect(state()).toMatchObject({
    card: { status: 'published', title: 'Okafor', version: 4 },
    message: 'Business card published at revision 4.',
  });

  phone.showSide(studio, 'back');
  await phone.exportCard(studio, 'pdf');
  // The pages hold both sides, but the name carries the one that shows.
  expect(phone.handedOver).toMatchObject([
    { name: `Orvanta-BCG-${state().card?.id}-back.pdf`, mimeType: 'application/pdf' },
  ]);
  // What others see doesn't change by the way.
  await rename(phone, 'Half-finished');
  await phone.exportCard(studio, 'png');
  expect(state()).toMatchObject({ card: { version: 4 }, session: { dirty: true } });
  // Stands for a person who turns away from sharing; nothing may then be reported as exported.
  phone.fileHandOver.share = async () => false;
  studio.store.setState({ message: '' });
  await phone.exportCard(studio, 'png');
  expect(state().message).toBe('');
  // The check looks at the unsaved changes without saving them, so the version stays 4.
  await phone.checkWarnings(studio);
  expect(state().message).toContain('on your unsaved changes');
  expect(state()).toMatchObject({ card: { version: 4 }, session: { dirty: true } });
  // Noted now, because after duplicating the open card is the copy.
  const { id: published } = state().card ?? {};
  await phone.duplicate(studio);
  // The copy takes the unsaved title along, while the published card in the list keeps its own.
  expect(phone.title()).toBe('Half-finished Variant');
  await studio.cards.refresh();
  expect(studio.cards.store.getState().rows.find(({ id }) => id === published)).toMatchObject({
    title: 'Okafor',
    version: 4,
  });
});

test('a card whose creation got no answer is there once', async () => {
  const phone = await openStudio(await signUpPerson('Ngozi'));
  const { studio, state } = phone;
  const blank = phone.createBcgTemplate('blank');
  const create = () => phone.createFromTemplate(studio, blank);
  const copy = () => phone.duplicate(studio);
  const ids = async () => {
    await studio.cards.refresh();
    return studio.cards.store.getState().rows.map(({ id }) => id);
  };
  // The server creates the card, but the phone doesn't learn of it. The list shows it after a
  // refresh.
  await losingAnswers(/\/v1\/cards$/, create);
  const [first] = await ids();
  // The same content is sent again under the id that was kept, so the first card opens and no
  // second one appears.
  await create();
  expect([state().card?.id, await ids()]).toEqual([first, [first]]);
  await losingAnswers(/duplicate/, copy);
  await copy();
  expect(await ids()).toEqual([state().card?.id, first]);
  // Another one is wanted.
  await create();
  // The creation that was answered cleared the kept request, so the same template now makes a new
  // card beside the first and its copy.
  expect(await ids()).toHaveLength(3);
});
