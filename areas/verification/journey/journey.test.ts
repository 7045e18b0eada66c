/*
 * Tests the journey from loading a case to following its status, together with the date and
 * temporary-access rules it relies on. The real stores, jobs and steps run against a replaced
 * fetch, whose reply is built from two variables that a test changes to play the server. Timers
 * are faked, so a test has to let pending work finish with settle before it looks at the result.
 * Each opened journey is closed again, because its jobs would otherwise run on.
 */
import { clearStored } from '@/areas/storedKeys';
import { parseDob } from '@/contract/verification/dateOfBirth';
import type {
  HumanVerificationCase,
  HumanVerificationProgress,
} from '@/contract/verification/records';
import { setAppPhase } from '@/platform/app/appState.memory';
import { keyValue } from '@/platform/storage/keyValue';
import { reloadAppStore, useAppStore } from '@/store/appStore';
import { clearHumanVerificationDraft } from './draft';
import { getPopGraceDisplay } from './graceDisplay';
import { createJourney, type Journey } from './journey';
import { runJourney } from './journeyJobs';
import { acceptConsent, continueClaim, saveClaims, start, stepBack } from './steps';

const amara = '0b0f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a11';
const draftKey = 'orvanta.human-verification.draft.case-1';

/**
 * 6 August 2026 in local time, as months start at 0.
 */
const noon = new Date(2026, 7, 6, 12);

const opened: HumanVerificationCase = { id: 'case-1', case_number: 'HV-1', status: 'draft' };
const savedClaims = { legal_given_names: 'Amara', nationality_code: 'NG' };

/**
 * The section is both asked for and still waiting, as when the person has corrected nothing yet.
 */
const sentBack = (reason: string, section: string) => ({
  reason,
  sections: [section],
  waiting: [section],
});

/** What the server has. */
let current: HumanVerificationCase | null;
/**
 * Built anew for each test, because tests change it in place.
 */
let progress: HumanVerificationProgress;
let asked: string[];

beforeEach(async () => {
  jest.useFakeTimers({ now: noon });
  await reloadAppStore();
  useAppStore.getState().setUser({ uid: amara, ovUserId: amara, apiSessionToken: 'one' });
  await clearHumanVerificationDraft('case-1');
  current = opened;
  progress = { case: opened, locked: false, acceptedConsents: [], locations: [] };
  asked = [];
  // Gives the same body for every path, so it holds the fields of all replies at once. It reads
  // the variables on each request, so a change shows in the next reply.
  globalThis.fetch = async (url) => {
    const path = String(url).split('/ov-hv')[1] ?? '';
    asked.push(path);
    return new Response(JSON.stringify({ ok: true, case: current, locked: false, progress }));
  };
});

// One test goes to the background, where the status checks pause. The next test must not start
// there.
afterEach(() => {
  setAppPhase('active');
  jest.useRealTimers();
});

/**
 * Lets promises and due timers run without moving the clock, so no repeated check falls due.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);

/**
 * The result still has the store and the tasks, so it can be passed to the steps as a journey.
 */
async function open() {
  const journey = createJourney();
  const close = runJourney(journey);
  await settle();
  const now = () => ({
    ...journey.store.getState(),
    error: journey.tasks.store.getState().problems[''] ?? '',
  });
  return { ...journey, close, now };
}

/**
 * Puts a new claims object in the store, which is the change that keepDraft watches for.
 */
const answer = ({ store }: Journey, claims: object) =>
  store.setState((state) => ({ claims: { ...state.claims, ...claims } }));

test('a date of birth is a real day between 1900 and today, wherever the calendar is led', () => {
  // In order: before 1900, 29 February outside a leap year, month 13, a month with one digit,
  // tomorrow, and no answer.
  const refused = ['1899-12-31', '2001-02-29', '1990-13-01', '1990-1-01', '2026-08-07', ''];
  expect(refused.filter((text) => parseDob(text, noon))).toEqual([]);
  expect(parseDob('2026-08-06', noon)).toEqual(new Date(2026, 7, 6));
});

test('temporary access counts the day that has begun, and shows only during the review', () => {
  const day = 86_400_000;
  const now = noon.getTime();
  const iso = (time: number) => new Date(time).toISOString();
  const shown = (end: number, grant: number, change: Partial<HumanVerificationCase> = {}) =>
    getPopGraceDisplay(
      {
        ...opened,
        status: 'submitted',
        pop: { status: 'active', active: true, expires_at: iso(end), approved_at: iso(grant) },
        ...change,
      },
      now,
    );
  // 3 days and 1 ms are left, which rounds up to 4. The whole span is 14 days and 1 ms, which
  // rounds to 14.
  expect(shown(now + 3 * day + 1, now - 11 * day)).toMatchObject({
    remainingDays: 4,
    originalDays: 14,
  });
  // A grant later than the end gives no original length, while the last millisecond still counts
  // as a day.
  expect(shown(now + 1, now + day)).toMatchObject({ remainingDays: 1, originalDays: null });
  // Access that ends at this very moment is over.
  expect(shown(now, now - day)).toBeNull();
  expect(shown(now + day, now, { status: 'verified_standard' })).toBeNull();
});

test('the journey opens where the person stopped, and no answer is lost on the way', async () => {
  const first = await open();
  expect(first.now()).toMatchObject({ phase: 'welcome' });
  await start(first);
  for (const number of [1, 2, 3, 4]) {
    expect(first.now()).toMatchObject({ phase: 'consent', consentIndex: number - 1 });
    await acceptConsent(first);
  }
  // The first question has no answer yet, so the page must stay and show an error.
  continueClaim(first);
  expect(first.now()).toMatchObject({ claimIndex: 0, error: expect.stringContaining('answer') });
  answer(first, { legalGivenNames: 'Amara' });
  continueClaim(first);
  // A session that is renewed meanwhile takes nothing from under the hands.
  useAppStore.getState().updateUser({ apiSessionToken: 'two' });
  // Gives a reload, if the new token caused one, the time to replace the page.
  await settle();
  expect(first.now()).toMatchObject({ phase: 'claims', claimIndex: 1 });
  first.close();
  // As at a sign-out.
  await clearStored('session');

  // The faked server still reports no consents and no claims, so page and answer can only come
  // from the draft.
  const second = await open();
  expect(second.now()).toMatchObject({
    phase: 'claims',
    claimIndex: 1,
    claims: { legalGivenNames: 'Amara' },
  });
  answer(second, { dateOfBirth: '1991-03-07' });
  await saveClaims(second);
  expect(second.now()).toMatchObject({ phase: 'saved', error: '' });
  await settle();
  expect(await keyValue.get(draftKey)).toBeNull();
  second.close();
});

test('answers stay when the case could not be loaded, and the person begins all the same', async () => {
  const first = await open();
  await start(first);
  for (let number = 0; number < 4; number += 1) await acceptConsent(first);
  answer(first, { legalGivenNames: 'Amara' });
  continueClaim(first);
  await settle();
  first.close();

  const online = globalThis.fetch;
  globalThis.fetch = () => Promise.reject(new TypeError('Network request failed'));
  const second = await open();
  // The failed load leaves no page, so the welcome page is shown instead of nothing.
  expect(second.now().phase).toBe('welcome');
  globalThis.fetch = online;
  // Starting has to load the case and find the draft, not begin again at the first consent.
  await start(second);
  await settle();
  expect(second.now()).toMatchObject({ claimIndex: 1, claims: { legalGivenNames: 'Amara' } });
  second.close();
});

test.each([
  [{ acceptedConsents: ['privacy_notice'] }, { phase: 'consent', consentIndex: 1 }],
  [{ claims: savedClaims }, { phase: 'saved', claims: { legalGivenNames: 'Amara' } }],
  [
    { claims: savedClaims, correction: sentBack('Why?', 'personal_information') },
    { phase: 'review', personalDetailsEditable: true, correctionReason: 'Why?' },
  ],
  [
    { claims: savedClaims, correction: sentBack('Where?', 'residence') },
    { phase: 'saved', personalDetailsEditable: false },
  ],
  [{ claims: savedClaims, locked: true }, { phase: 'status' }],
])('a case with %j opens on its page', async (saved, shown) => {
  // Set before the journey opens, since its first requests already read it.
  Object.assign(progress, saved);
  const journey = await open();
  expect(journey.now()).toMatchObject(shown);
  journey.close();
});

test('the status is asked for while somebody looks, until the case comes back', async () => {
  Object.assign(progress, { claims: savedClaims, locked: true });
  const journey = await open();
  setAppPhase('background');
  asked = [];
  // Five checks of 12 seconds would fall due in this minute.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(asked).toEqual([]);
  const correction = sentBack('Who?', 'personal_information');
  Object.assign(progress, { locked: false, correction });
  setAppPhase('active');
  // No time passes here, so the return to the foreground itself must trigger the check.
  await settle();
  expect(journey.now()).toMatchObject({ phase: 'review', claims: { legalGivenNames: 'Amara' } });
  expect(stepBack(journey)).toBe(true);
  // 6 is the last question.
  expect(journey.now()).toMatchObject({ phase: 'claims', claimIndex: 6 });
  journey.close();
});
