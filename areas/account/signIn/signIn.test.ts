/*
 * Runs the sign-in with its background jobs against a fake fetch, fake timers and the app's own
 * store and storage. A test lists answers by path, moves the sign-in to a step with gotoPhase,
 * lets time pass and then looks at the state or at the requests that were made. Several tests hold
 * an answer back or close and reopen the sign-in, since late answers and restarts are where steps
 * get mixed up.
 */
import { findPhoneCountries, groupNumber } from '@/base/phoneCountries';
import { keyValue } from '@/platform/storage/keyValue';
import { reloadAppStore, useAppStore } from '@/store/appStore';
import { handleVerify } from './codeStep';
import { countries, internationalNumber, readTypedNumber } from './countries';
import { completeMakAndLogin, continueMakJourney, evaluateMak, formatKey } from './keySteps';
import { changeNumber, enterNumber, handleSend, pollCallVerification } from './numberSteps';
import { createSignIn, gotoPhase, type SignIn, type SignInState } from './signIn';
import { runSignIn } from './signInJobs';

/**
 * Both ids have the form that isCanonicalUserId accepts. That matters, as requireStoredAccount
 * protects only accounts with such an id.
 */
const ada = '0b0f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a11';
const bob = '0b0f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a12';

const findCountries = (text: string) => findPhoneCountries(countries, text);

/**
 * A promise keeps the request open until the test resolves it.
 */
type Answer = object | Promise<object>;

/** The server's answers by the end of the path. All other requests fail. */
let answers: Record<string, Answer> = {};
/**
 * Applies to all answers of a test, not to a single path.
 */
let status = 200;
let asked: { path: string; body: Record<string, unknown> }[] = [];

beforeEach(async () => {
  // The clock is faked along with the timers, so a test can let hours pass for the saved sign-in.
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  await reloadAppStore();
  useAppStore.getState().setUser(null);
  // A sign-in saved by the test before would otherwise be restored by the next open().
  for (const key of await keyValue.keys('@Orvanta')) await keyValue.remove(key);
  answers = {};
  status = 200;
  asked = [];
  // The last part of the path, without its query, picks the answer: "a/b/ov_users?x=1" is answered
  // by ov_users.
  globalThis.fetch = async (url, options) => {
    const path = String(url).split('/').at(-1)?.split('?')[0] ?? '';
    asked.push({ path, body: JSON.parse(String(options?.body ?? '{}')) });
    const answer = answers[path];
    // The error that fetch gives without a network, so a path that isn't listed looks like a lost
    // connection.
    if (!answer) throw new TypeError('Failed to fetch');
    return new Response(JSON.stringify(await answer), { status });
  };
});

afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

/**
 * Moves the clock by nothing, but lets waiting promises and due timers run.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);
const requestsTo = (path: string) => asked.filter((request) => request.path === path);

/**
 * Waits once after the start, so that a saved sign-in is restored before the test changes the
 * state. Call close() at the end or before reopening, so that the jobs of one sign-in don't run on
 * beside the next.
 */
async function open(): Promise<SignIn & { close: () => void; now: () => SignInState }> {
  const signIn = createSignIn();
  const close = runSignIn(signIn);
  await settle();
  return { ...signIn, close, now: signIn.store.getState };
}

test('typed and pasted numbers keep what people mean', () => {
  const [nigeria] = findCountries('nigeria');
  const [canada] = findCountries('canada');
  if (!nigeria || !canada) throw new Error('A country is missing.');
  expect(internationalNumber(nigeria, '0803 555 0101')).toBe('+234803 555 0101');
  // Only one leading zero goes: 00803 keeps its second one.
  expect(internationalNumber(nigeria, '00803')).toBe('+2340803');
  const written = internationalNumber(nigeria, '0803 555-0101');
  expect([written, '08035550101', '+16045550101', 'none'].map(groupNumber)).toEqual([
    '+234 803 555 0101',
    '0803 555 0101',
    '+1 604 555 0101',
    'none',
  ]);
  // A typed country code wins over the selected country and is taken off the number.
  expect(readTypedNumber(' +44 7700 900123', nigeria)).toMatchObject({
    country: { code: 'GB' },
    phone: '7700 900123',
  });
  // +1 belongs to several countries, so the selected one has to stay.
  expect(readTypedNumber('+1 604 555 0101', canada).country.code).toBe('CA');
  // Copied numbers can carry invisible direction marks and a zero in brackets; neither may reach
  // the server.
  const copied = readTypedNumber('\u202a+234 (0)803 555\u202c', canada);
  expect(internationalNumber(copied.country, copied.phone)).toBe('+234803 555');
  const [ghana] = findCountries('ghana');
  if (!ghana) throw new Error('A country is missing.');
  // Without a plus, the same first digits can be a country code or part of the number. 233 goes
  // when nine digits follow it, but stays when only six do.
  expect(readTypedNumber('233 241234567', ghana).phone).toBe('241234567');
  expect(readTypedNumber('233241234', ghana).phone).toBe('233241234');
  expect(findCountries('+25').map(({ code }) => code)).toEqual(['KE', 'ET', 'TZ', 'UG', 'RW']);
  // formatKey drops everything but digits, cuts after the sixteenth and puts a hyphen after each
  // four that another digit follows. So twelve digits end without a hyphen, the thirteenth brings
  // one, and the seventeenth is lost.
  expect(['12ab34-5678 9012', '1234567890123', '12345678901234567'].map(formatKey)).toEqual([
    '1234-5678-9012',
    '1234-5678-9012-3',
    '1234-5678-9012-3456',
  ]);
});

test('the call is awaited by one question at a time, also when the time is over', async () => {
  answers['start-call-verification'] = { verificationId: 'v1', pollIntervalMs: 200 };
  // Never resolves, so the first check stays open.
  answers['check-call-verification'] = new Promise(() => {});
  const signIn = await open();
  signIn.store.setState({ phone: '0803' });
  await handleSend(signIn);
  expect(signIn.now()).toMatchObject({ step: 'call', countdown: 60 });
  await jest.advanceTimersByTimeAsync(5000);
  expect(signIn.now().countdown).toBe(50);
  // Many intervals of 200 ms have passed, yet no second question may go out while the first is
  // open.
  expect(requestsTo('check-call-verification')).toHaveLength(1);

  await jest.advanceTimersByTimeAsync(60_000);
  // Reaches new requests only, as the open one still holds the old promise. The code can therefore
  // arrive only if polling lets go of that request and continues after the countdown has reached
  // 0.
  answers['check-call-verification'] = { status: 'otp_ready', otpCode: '123456' };
  await jest.advanceTimersByTimeAsync(16_000);
  expect(signIn.now()).toMatchObject({ step: 'otp', otp: '123456', countdown: 0 });
  signIn.close();
});

test('a server that does not answer keeps nobody waiting, nor from another number', async () => {
  // Filled in by the promise below, so that the test decides when the server replies.
  let answer: (reply: object) => void = () => {};
  answers['start-call-verification'] = new Promise<object>((resolve) => {
    answer = resolve;
  });
  const signIn = await open();
  const [nigeria] = findCountries('nigeria');
  if (!nigeria) throw new Error('A country is missing.');
  gotoPhase(signIn, 'phone', { phone: '0803' });
  void handleSend(signIn);
  await jest.advanceTimersByTimeAsync(30_000);
  // Any text will do: what counts is that the waiting ends with a message.
  expect(signIn.now()).toMatchObject({
    message: expect.stringMatching(/./),
  });

  // handleSend would return at once if the first request still counted as busy.
  void handleSend(signIn);
  await settle();
  // Typing another number gives up the request, so the late v1 must not open the call step.
  enterNumber(signIn, '0805', nigeria);
  answer({ verificationId: 'v1' });
  await settle();
  expect(signIn.now()).toMatchObject({ step: 'phone', phone: '0805' });
  signIn.close();
});

test('a verification that is over is not asked for any longer', async () => {
  const signIn = await open();
  gotoPhase(signIn, 'call', { verificationId: 'v1' });
  status = 410;
  answers['check-call-verification'] = { ok: false, error: 'This verification has expired.' };
  await jest.advanceTimersByTimeAsync(5000);
  expect(signIn.now()).toMatchObject({ step: 'phone', message: 'This verification has expired.' });
  // Five seconds would hold several checks, so a single one shows that the first refusal ended the
  // polling.
  expect(requestsTo('check-call-verification')).toHaveLength(1);
  signIn.close();
});

test('an answer for a number that was given up changes nothing', async () => {
  let answer: (reply: object) => void = () => {};
  const signIn = await open();
  gotoPhase(signIn, 'call', { verificationId: 'v1' });
  answers['check-call-verification'] = new Promise<object>((resolve) => {
    answer = resolve;
  });
  const check = pollCallVerification(signIn, true);
  await settle();
  changeNumber(signIn);
  // The step is "call" again, so the step alone can't tell that the answer belongs to v1. Only
  // isCurrent() can.
  gotoPhase(signIn, 'call', { verificationId: 'v2' });
  answer({ verified: true, otpCode: '123456' });
  await check;
  expect(signIn.now()).toMatchObject({ step: 'call', otp: '' });
  signIn.close();
});

test('a restart goes on where it can, and no secret is kept for it', async () => {
  const first = await open();
  const secrets = { otp: '654321', issuedKey: '1111-2222', issuanceToken: 'token-1' };
  gotoPhase(first, 'mak_issued', { phone: '0803', verificationId: 'v1', ...secrets });
  await settle();
  first.close();
  const saved = (await keyValue.get('@Orvanta:SRE:auth')) ?? '';
  expect(JSON.parse(saved)).toMatchObject({ module: 'auth', phase: 'mak_issued' });
  // Searches the whole saved text, so a secret is found under whatever name it was stored.
  for (const secret of Object.values(secrets)) expect(saved).not.toContain(secret);

  const second = await open();
  // The key isn't saved, so the step that showed it becomes the one where a key is requested, and
  // replacesKey remembers that there was one.
  expect(second.now()).toMatchObject({
    step: 'mak',
    phone: '0803',
    verificationId: 'v1',
    replacesKey: true,
  });
  second.close();
  // Two hours are more than the one hour a verification lasts, so the number stays but has to be
  // verified again.
  jest.advanceTimersByTime(2 * 3_600_000);
  const muchLater = await open();
  expect(muchLater.now()).toMatchObject({ step: 'phone', phone: '0803' });
  gotoPhase(muchLater, 'profile');
  await settle();
  muchLater.close();

  // With an account on the phone a saved profile step is ignored, and the sign-in starts afresh
  // with an empty number.
  useAppStore.getState().setUser({ uid: ada, ovUserId: ada });
  const recovery = await open();
  expect(recovery.now()).toMatchObject({ step: 'phone', phone: '' });
  recovery.close();
});

test('a restart on the code step brings the code back, once there is a network', async () => {
  const first = await open();
  gotoPhase(first, 'otp', { verificationId: 'v1', otp: '123456' });
  await settle();
  first.close();
  const second = await open();
  // The code was not saved, and fetching it fails as long as no answer is listed.
  expect(second.now()).toMatchObject({ step: 'otp', otp: '' });
  const setNetwork = (isThere: boolean) =>
    useAppStore.getState().setOnlineSessionState('', '', false, isThere);
  // The network goes and comes back, and its return has to bring the code. The answer is listed in
  // between, so that it is ready by then.
  setNetwork(false);
  answers['check-call-verification'] = { status: 'otp_ready', otpCode: '123456' };
  setNetwork(true);
  await settle();
  expect(second.now()).toMatchObject({ step: 'otp', otp: '123456', receivedOtp: '123456' });
  second.close();
});

/**
 * Without authenticated: true, readSignedIn would give no token and nobody would be signed in.
 */
const signedIn = {
  authenticated: true,
  session: { token: 'token-2', ovUserId: ada, expiresAt: '2040-01-01T00:00:00Z' },
  user: { name: 'Ada', phone: '+234803', referralCode: 'ADA-1' },
};

test('a session is kept although the profile can not be read', async () => {
  // Nothing else is listed, so reading the profile and the staff record fails, and the account
  // keeps what this answer holds.
  answers['verify-call-otp'] = signedIn;
  const signIn = await open();
  gotoPhase(signIn, 'otp', { verificationId: 'v1', otp: '123456' });
  await handleVerify(signIn);
  await settle();
  expect(signIn.now().step).toBe('otp');
  expect(useAppStore.getState().user).toMatchObject({
    ovUserId: ada,
    apiSessionToken: 'token-2',
    apiSessionExpiresAt: '2040-01-01T00:00:00Z',
    name: 'Ada',
    adminRoles: [],
    commanderLevel: 'none',
  });
  signIn.close();
});

test('the staff record alone decides about roles', async () => {
  answers['verify-call-otp'] = signedIn;
  // The role in the profile's metadata is bait: it must not show up in adminRoles.
  answers.ov_users = [{ id: ada, display_name: 'Ada Obi', metadata: { admin_roles: ['chief'] } }];
  const signIn = await open();
  const userWith = async (staff: object[]) => {
    answers.commander_users = staff;
    gotoPhase(signIn, 'otp', { verificationId: 'v1', otp: '123456' });
    await handleVerify(signIn);
    await settle();
    return useAppStore.getState().user;
  };
  expect(await userWith([])).toMatchObject({ name: 'Ada Obi', adminRoles: [] });
  // An approved status brings no role by itself.
  const staff = { uid: ada, commander_roles: [], admin_status: 'approved' };
  expect(await userWith([staff])).toMatchObject({ adminRoles: [], adminStatus: 'approved' });
  signIn.close();
});

test('a phone with an account opens no other one', async () => {
  const refusal = 'Verification must restore your existing Orvanta account.';
  const other = `${refusal} This number belongs to another one.`;
  const none = `${refusal} No account has this number.`;
  const user = { uid: bob, ovUserId: bob, apiSessionToken: 'token-1' };
  useAppStore.getState().setUser(user);
  Object.assign(answers, { 'verify-call-otp': signedIn, 'complete-mak': signedIn });
  const signIn = await open();
  gotoPhase(signIn, 'otp', { verificationId: 'v1', otp: '123456' });
  await handleVerify(signIn);
  expect(signIn.now()).toMatchObject({ step: 'phone', message: expect.stringContaining(other) });
  // Called without a task around it, so the refusal reaches the test as an error instead of a
  // message.
  await expect(completeMakAndLogin(signIn, 'welcome_back', null)).rejects.toThrow(refusal);
  signIn.store.setState({ journey: 'new_registration' });
  // Must be refused before the profile step opens, so that nobody fills in a form in vain.
  await continueMakJourney(signIn);
  expect(signIn.now()).toMatchObject({ step: 'phone', message: expect.stringContaining(none) });
  // Emptied to show that the registration is refused before a single request goes out.
  asked = [];
  await expect(completeMakAndLogin(signIn, 'new_registration', null)).rejects.toThrow(refusal);
  expect(asked).toEqual([]);
  expect(useAppStore.getState().user).toMatchObject(user);

  // No account has this id, so its owner would never get in again.
  useAppStore.getState().setUser({ ...user, ovUserId: 'u-1' });
  await completeMakAndLogin(signIn, 'welcome_back', null);
  expect(useAppStore.getState().user).toMatchObject({ ovUserId: ada });
  signIn.close();
});

test('a journey that could not be evaluated again is still open', async () => {
  // The answer itself names the journey, while evaluate-mak isn't listed and fails. The failure
  // may add an error but must not erase the journey.
  answers['verify-call-otp'] = { nextStep: 'mak', makJourney: { journey: 'welcome_back' } };
  const signIn = await open();
  gotoPhase(signIn, 'otp', { verificationId: 'v1', otp: '123456' });
  await handleVerify(signIn);
  await settle();
  expect(signIn.now()).toMatchObject({
    step: 'mak',
    journey: 'welcome_back',
    keyError: 'No internet connection. Check your connection and try again.',
  });
  // For this journey evaluateMak requests the key itself, so one call leads to the step that shows
  // it.
  answers['evaluate-mak'] = { journey: 'existing_user_mak_setup' };
  answers['issue-mak'] = { mak: '1111-2222-3333-4444', makIssuanceToken: 'token-1' };
  await evaluateMak(signIn);
  expect(signIn.now()).toMatchObject({ step: 'mak_issued', issuedKey: '1111-2222-3333-4444' });
  signIn.close();
});
