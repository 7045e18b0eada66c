/*
 * Runs the composer and its steps against a test server, from claims to an approved biography.
 * Each test gets a signed-up person with two selected claims and consent given, then steers single
 * requests by replacing the global fetch. One test loses the draft request after the permission
 * was sent; the other lets a newer draft overtake an answer, then edits, saves and approves.
 */
import { createPhone } from '@/backend/testing/phone';
import { signUpPerson } from '@/backend/testing/server';
import type { Composer } from './composer';

const network = globalThis.fetch;
// Without this, a fetch replaced by one test would still be there in the next.
afterEach(() => {
  globalThis.fetch = network;
});

/** Does something else first when the phone asks this address. */
function before(address: string, work: () => unknown): void {
  // Matches by the end of the address and lets other requests straight through. If the work
  // throws, fetch rejects and the server never gets that request.
  globalThis.fetch = async (...request) => {
    if (String(request[0]).endsWith(address)) await work();
    return network(...request);
  };
}

async function openComposer() {
  // The modules are required inside this callback, not imported above, where only the type of
  // Composer is taken.
  const phone = await createPhone(await signUpPerson('Ada Nwosu'), () => ({
    ...(require('./composer') as typeof import('./composer')),
    steps: require('./steps') as typeof import('./steps'),
    service: require('../service') as typeof import('../service'),
  }));
  const make = (category: string, statement: string, structuredData = {}) =>
    phone.service.createMirelClaim({ category, claimType: category, statement, structuredData });
  await make('profession', 'My professional field is Tailoring.');
  await make('employment', 'Tailor at Nwosu Bespoke.', { responsibilities: 'I cut' });
  const composer = phone.createComposer();
  composer.load();
  await until(composer, () => composer.store.getState().claims !== undefined);
  const ids = (composer.store.getState().claims ?? []).map(({ id }) => id);
  // One after the other, as toggle ignores a call while a task is busy. Nothing is granted yet, so
  // these choices stay on the phone.
  for (const id of ids) await phone.steps.toggle(composer, id);
  await phone.steps.toggleConsent(composer);
  return { ...phone, composer, ids };
}

const until = ({ store }: Composer, isReached: () => boolean) =>
  new Promise<void>((resolve) => {
    // Looks once right away too, as the state may have been reached before subscribing. Later
    // calls of resolve do nothing.
    const look = () => isReached() && resolve();
    store.subscribe(look);
    look();
  });

test('a permission that was sent can be taken back, whatever became of the draft', async () => {
  const { composer, steps, service, ids } = await openComposer();
  // The permission goes out under another address and succeeds, so only the draft is lost.
  before('/biography/draft', () => {
    throw new TypeError('Network request failed');
  });
  await steps.build(composer);
  expect(composer.store.getState()).toMatchObject({ draft: undefined, granted: ids });
  expect(composer.tasks.store.getState().problems['']).toContain('No internet connection');
  // Refused because claims are still granted, so the audience stays as it was.
  steps.chooseAudience(composer, 'public');
  expect(composer.store.getState().audience).toBe('orvanta_users');
  await steps.toggle(composer, ids[0] ?? '');
  expect((await service.loadMireliBiographySelection()).selectedClaimIds).toEqual([ids[1]]);
});

test('a late answer replaces no newer draft, and each change has to be read again', async () => {
  const { composer, steps } = await openComposer();
  await steps.build(composer);
  const first = composer.store.getState().draft;
  // The real fetch is put back first, so the requests of the build inside aren't caught. That
  // build finishes while refreshApproved waits, which makes the waiting answer the late one.
  before('/story/current', async () => {
    globalThis.fetch = network;
    await steps.build(composer, first?.id);
  });
  await composer.refreshApproved();
  const { draft } = composer.store.getState();
  expect(draft).toMatchObject({ sections: [expect.anything(), 'Tailor at Nwosu Bespoke.'] });

  composer.store.setState({ isReviewed: true });
  steps.startEditing(composer);
  steps.selectSection(composer, 1);
  // The blank line stays inside section 1 until another section is chosen. Then the two sections
  // become three.
  steps.updateSection(composer, 'I am a tailor.\n\nI cut.');
  steps.selectSection(composer, 0);
  expect(composer.store.getState()).toMatchObject({
    isReviewed: false,
    edit: { section: 0, sections: [draft?.sections[0], 'I am a tailor.', 'I cut.'] },
  });
  await steps.saveEdition(composer);
  const { draft: edited, edit } = composer.store.getState();
  expect([edited?.sections.length, edited?.isLocked, edit]).toEqual([3, false, undefined]);
  // The saved edition hasn't been marked as read, so this approval must do nothing.
  await steps.approve(composer);
  expect(composer.store.getState()).toMatchObject({ published: undefined, approvals: 0 });
  composer.store.setState({ isReviewed: true });
  await steps.approve(composer);
  expect(composer.store.getState()).toMatchObject({
    approvals: 1,
    draft: undefined,
    published: { id: edited?.id },
  });
});
