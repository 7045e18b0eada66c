/*
 * Plays whole sign-in stories against the test server, with phones that are told apart by their
 * device id. The helpers build on each other: phoneOf sends a request, prove takes a number
 * through the call and its code, and register goes on to a key and an open session. Dev actions
 * take the part of the telephone network and of the office. Most stories then repeat, mix up or
 * delay requests and check the status that comes back.
 */
import { askApi, runDevAction, signUpPerson } from '../../testing/server';

/** The fields depend on the path. Later requests need their text. */
type Reply = Record<string, string> & { status: number };

/**
 * The referral code is in lower case on purpose: the first test expects it back as BAYO-1.
 */
const profileData = { firstName: 'Ada', lastName: 'Obi', referredBy: 'bayo-1' };
let lastNumber = 0;
/**
 * Five digits come from the clock and three from a counter, so numbers differ within a run and
 * mostly between runs. If the clock part is 42, the first number is +2347000042100. The counter
 * part has three digits for the first 900 numbers.
 */
const newNumber = () => `+23470${String(Date.now() % 1e5).padStart(5, '0')}${100 + lastNumber++}`;

/** Sends requests as the phone with that id. */
const phoneOf = (deviceId: string) => async (path: string, body: object, token?: string) => {
  // The body is spread last, so a test can replace the device id, as the claims of the last test
  // do.
  const fields = { makProtocolVersion: 1, deviceId, ...body };
  const { status, reply } = await askApi(`/auth/${path}`, { token, body: fields });
  return { status, ...reply } as Reply;
};

type Phone = ReturnType<typeof phoneOf>;

/** Calls from the number, enters the code, and returns the verification's id. */
async function prove(ask: Phone, number: string, purpose = '', token?: string) {
  const { verificationId } = await ask(
    'start-call-verification',
    { phone: number, purpose },
    token,
  );
  // The code can be read from the next reply once this call has come in.
  await runDevAction('telephone/call', number);
  const { otpCode: otp } = await ask('check-call-verification', { verificationId });
  // Passes on the whole reply, from which tests also read nextStep, makJourney or
  // identityVerified.
  return ask('verify-call-otp', { verificationId, otp });
}

async function register(ask: Phone, number = newNumber()) {
  const { verificationId } = await prove(ask, number);
  const journey = 'new_registration';
  const issued = await ask('issue-mak', { verificationId, journey, profileData });
  // The issued key and its token go into the completion together with the fields of the first
  // request.
  const completion = { verificationId, journey, profileData, ...issued };
  const { session } = (await ask('complete-mak', completion)) as unknown as {
    session: { token: string; ovUserId: string };
  };
  return { number, mak: issued.mak ?? '', completion, ...session };
}

test('answers that are lost cost neither the key nor the account', async () => {
  const ask = phoneOf('lost answers');
  const { verificationId } = await prove(ask, newNumber());
  const request = { verificationId, journey: 'new_registration', profileData };
  // Two requests with the same verification stand for a phone that missed the first answer. The
  // second key replaces the first, so completing with the lost one gives 410.
  const lost = await ask('issue-mak', request);
  const issued = await ask('issue-mak', request);
  expect(await ask('complete-mak', { ...request, ...lost })).toMatchObject({ status: 410 });
  const complete = () => ask('complete-mak', { ...request, ...issued });
  // Two completions at the same moment and a later third must all lead to the same account, not to
  // a second one or an error.
  const [first, atOnce] = await Promise.all([complete(), complete()]);
  const second = await complete();
  for (const { status, user, authenticated } of [atOnce, second]) {
    expect({ status, user, authenticated }).toEqual({
      status: 200,
      user: first.user,
      authenticated: true,
    });
  }
  expect(first.user).toMatchObject({ name: 'Ada Obi', referredBy: 'BAYO-1', verified: false });
  // Once the account is complete, its verification can't be used to issue another key.
  expect(await ask('issue-mak', request)).toMatchObject({ status: 410 });
});

test('a number with a digit too few or too many is refused before anybody calls from it', async () => {
  const ask = phoneOf('typing');
  const start = (phone: string) => ask('start-call-verification', { phone });
  const rightNumber = newNumber();
  // Cuts off the last digit for one number and appends a zero for the other.
  for (const phone of [rightNumber.slice(0, -1), `${rightNumber}0`]) {
    expect(await start(phone)).toMatchObject({
      status: 400,
      error: expect.stringContaining('11 digits'),
    });
  }
  expect(await start(rightNumber)).toMatchObject({ status: 200 });
});

test('codes and keys can be guessed a few times only', async () => {
  const ask = phoneOf('guesses');
  const { number, mak, token } = await register(ask);
  await ask('logout', {}, token);

  const { verificationId } = await ask('start-call-verification', { phone: number });
  // Nobody has called yet, so there is no code to compare with and the answer is 409 rather than a
  // wrong guess.
  expect(await ask('verify-call-otp', { verificationId, otp: '' })).toMatchObject({ status: 409 });
  await runDevAction('telephone/call', number);
  const { otpCode: otp } = await ask('check-call-verification', { verificationId });
  const guesses = Array.from({ length: 6 }, (_, guess) => ({ otp: `x${guess}` }));
  const answers = await Promise.all(
    guesses.map((guess) => ask('verify-call-otp', { verificationId, ...guess })),
  );
  // Five guesses are counted as wrong and the sixth is blocked, even when all arrive together.
  // Sorting is needed because any of them may be the blocked one.
  expect(answers.map(({ status }) => status).sort()).toEqual([400, 400, 400, 400, 400, 429]);
  // The right code doesn't help any more, as this verification has used up its guesses.
  expect(await ask('verify-call-otp', { verificationId, otp })).toMatchObject({ status: 429 });

  // A new call gives a new verification, which the blocked one doesn't hinder.
  const proven = await prove(ask, number);
  expect(proven).toMatchObject({ nextStep: 'mak', makJourney: 'welcome_back', phone: number });
  const sign = (key: string) =>
    ask('complete-mak', { verificationId: proven.verificationId, mak: key, makIssuanceToken: '' });
  for (let guess = 0; guess < 5; guess++) {
    expect(await sign(`0000-0000-0000-000${guess}`)).toMatchObject({ status: 403 });
  }
  // After five wrong keys even the right one is refused, so the limit isn't lifted by guessing
  // correctly.
  expect(await sign(mak)).toMatchObject({ status: 429 });
});

test('a lost key is replaced at once on a known phone, and elsewhere after a review', async () => {
  const { number, mak: oldKey, token, ovUserId } = await register(phoneOf('own phone'));
  await phoneOf('own phone')('logout', {}, token);
  const ask = phoneOf('other phone');
  const { verificationId, makJourney } = await prove(ask, number);
  expect(makJourney).toBe('new_device');
  const start = () => ask('mak-recovery/start', { verificationId, reason: 'forgot_mak' });
  // The number is proven but this phone is unknown to the account, so openRecovery stores
  // in_review and no key is handed out.
  expect(await start()).toMatchObject({
    nextStep: 'manual_review',
    recoveryId: expect.any(String),
  });
  await runDevAction('keys/approve', ovUserId);
  const replacement = await start();
  // The new key is issued but not completed, so the old one must still work.
  expect(await ask('complete-mak', { verificationId, mak: oldKey })).toMatchObject({ status: 200 });

  const complete = () => ask('mak-recovery/complete', { verificationId, ...replacement });
  // The second completion finds the row done and still answers 200, which covers a phone that
  // missed the first answer.
  expect([(await complete()).status, (await complete()).status]).toEqual([200, 200]);
  const sign = (mak = '') => ask('complete-mak', { verificationId, mak });
  expect(await sign(oldKey)).toMatchObject({ status: 403 });
  // A key is accepted without its dashes too.
  expect(await sign(replacement.mak?.replaceAll('-', ''))).toMatchObject({ status: 200 });

  // The phone is known now. A replaced session can't be used again.
  const newest = await start();
  await ask('mak-recovery/complete', { verificationId, ...newest });
  // The newest start has overwritten the issuance hash, so the earlier replacement no longer
  // matches the row.
  expect(await complete()).toMatchObject({ status: 410 });
  expect(await sign(newest.mak)).toMatchObject({ status: 200 });
});

test('a phone that is revoked gets no key that it has begun to ask for', async () => {
  const ask = phoneOf('stolen');
  const { number, token, ovUserId } = await register(ask);
  await ask('logout', {}, token);
  const { verificationId } = await prove(ask, number);
  const issued = await ask('mak-recovery/start', { verificationId });
  // The phone is known from the registration, so the key comes at once and without a review.
  expect(issued).toMatchObject({ status: 200, mak: expect.any(String) });
  await runDevAction('accounts/revoke', ovUserId);
  const complete = ask('mak-recovery/complete', { verificationId, ...issued });
  expect(await complete).toMatchObject({ status: 410 });
  const again = ask('mak-recovery/start', { verificationId });
  // Shows that the revocation also undid the issued recovery: openRecovery would have kept that
  // status and handed out another key.
  expect(await again).toMatchObject({ nextStep: 'manual_review' });
});

test('a revoked phone that is trusted again has lost its old sessions', async () => {
  const ask = phoneOf('found again');
  const { number, mak, token, ovUserId } = await register(ask);
  await runDevAction('accounts/revoke', ovUserId);
  const { verificationId, makJourney } = await prove(ask, number);
  expect(makJourney).toBe('new_device');
  expect(await ask('complete-mak', { verificationId, mak })).toMatchObject({ status: 200 });
  // Signing in lifts the revocation of the phone, but the token from before must stay useless.
  // openSession ends those sessions in the same step.
  expect(await ask('mak-migration-status', {}, token)).toMatchObject({ status: 401 });
});

test('a new phone ends the session of the former one, but not of a tablet', async () => {
  const deviceIds = ['lost phone', 'tablet', 'next phone'];
  const [lost, tablet, next] = deviceIds.map(phoneOf) as [Phone, Phone, Phone];
  const { number, mak, token } = await register(lost);
  const signIn = async (ask: Phone, deviceClass: string) => {
    const { verificationId } = await prove(ask, number);
    const reply = await ask('complete-mak', { verificationId, mak, deviceClass });
    return (reply as unknown as { session: { token: string } }).session.token;
  };
  // The requests go out through the lost phone's helper for all three tokens, since the session is
  // found by its token.
  const isSignedIn = async (as: string) =>
    (await lost('mak-migration-status', {}, as)).status === 200;
  const onTablet = await signIn(tablet, 'tablet');
  expect([await isSignedIn(token), await isSignedIn(onTablet)]).toEqual([true, true]);
  // Whoever has found the lost phone says that it is another kind of device.
  const renamed = { deviceId: 'lost phone', deviceClass: 'browser', token: `push of ${number}` };
  // The class that is claimed here must not count. Otherwise the lost phone would pass for a
  // browser and keep its session when the next phone signs in.
  await askApi('/push/device/fcm-token', { token, body: renamed });
  const onNext = await signIn(next, 'phone');
  const sessions = [token, onTablet, onNext];
  // The phone's session has ended, while the tablet, being of another class, keeps its own beside
  // the new phone.
  expect(await Promise.all(sessions.map(isSignedIn))).toEqual([false, true, true]);
});

test('an account moves to a new number with its session, the proven number and the key', async () => {
  const ask = phoneOf('moving phone');
  const [{ number, mak, token }, stranger] = [await register(ask), await signUpPerson('Bob')];
  const start = (phone: string, as?: string) =>
    ask('start-call-verification', { phone, purpose: 'number_change' }, as);
  // In this order: no session at all, the account's own present number, and a number that belongs
  // to somebody else.
  const refused = [start(newNumber()), start(number, token), start(stranger.phone, token)];
  expect((await Promise.all(refused)).map(({ status }) => status)).toEqual([401, 409, 409]);

  const next = newNumber();
  const proven = await prove(ask, next, 'number_change', token);
  expect(proven).toMatchObject({ identityVerified: true });
  const { verificationId } = proven;
  // A verification made for a number change can't be used to sign in.
  expect(await ask('evaluate-mak', { verificationId })).toMatchObject({ status: 410 });
  const change = (key: string, as: string) =>
    ask('number-change/complete', { verificationId, mak: key }, as);
  // The key is right here but the session is a stranger's. The next line has the right session and
  // a wrong key. Either one alone is refused.
  expect(await change(mak, stranger.token)).toMatchObject({ status: 403 });
  expect(await change('0000000000000000', token)).toMatchObject({ status: 403 });
  const digits = mak.replaceAll('-', '');
  // The repeated change must report the new number again instead of failing because the move is
  // already done.
  const changes = [await change(digits, token), await change(digits, token)];
  expect(changes.map(({ phone }) => phone)).toEqual([next, next]);
});

test('an older account gets its key where its pushes arrive, until someone signs out there', async () => {
  const ask = phoneOf('old phone');
  const { number, token, ovUserId: userId } = await register(ask);
  expect(await ask('mak-migration-status', {}, token)).toMatchObject({ migrationRequired: false });
  // Turns the account into one that still has to set up its key, as the status before and after
  // shows.
  await runDevAction('keys/age', userId);
  expect(await ask('mak-migration-status', {}, token)).toMatchObject({ migrationRequired: true });

  const device = { deviceId: 'old phone', token: 'push-1' };
  await askApi('/push/device/fcm-token', { token, body: device });
  // Starts from a claim that is valid in all parts, so each change below spoils exactly one of
  // them: the push token, the device or the number.
  const claim = (change: object) =>
    ask('migrate-existing-mak/device-claim', {
      userId,
      phone: number,
      pushToken: 'push-1',
      ...change,
    });
  for (const change of [{ pushToken: 'push-2' }, { deviceId: 'other' }, { phone: newNumber() }]) {
    expect(await claim(change)).toMatchObject({ status: 403 });
  }
  const journey = 'existing_user_mak_setup';
  const issued = await claim({});
  const { session } = (await ask('complete-mak', { ...issued, journey })) as unknown as {
    session: { token: string };
  };
  // After the setup is complete, the same claim reports the existing key and doesn't issue a new
  // one.
  expect(await claim({})).toMatchObject({ alreadyHasMak: true });
  // Signing out also ends the earlier sessions on the same phone.
  await ask('logout', {}, session.token);
  // This is the token from the registration, not the one that signed out. closeSession ends both,
  // as they belong to the same phone.
  expect(await ask('mak-migration-status', {}, token)).toMatchObject({ status: 401 });
  // Signing out has also cleared the phone's push token, so the claim has nothing left to match.
  expect(await claim({})).toMatchObject({ status: 403 });
});
