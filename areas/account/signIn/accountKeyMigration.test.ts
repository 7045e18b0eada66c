/*
 * Runs the account key check against a scripted `fetch` and the real app store, and compares the
 * requests made, the actions called and the key left in the store. The check remembers its last
 * session in the module, so the order of runs within a test matters: a later run may stay silent
 * because of an earlier one.
 */
import { push } from '@/platform/notifications/push';
import { useAppStore } from '@/store/appStore';
import {
  type AccountKeyCheck,
  checkAccountKeyMigration,
  forgetAccountKeyCheck,
} from './accountKeyMigration';

const issued = { verificationId: 'v1', mak: '1111-2222-3333-4444', makIssuanceToken: 'issuance' };
const upgrade = { ...issued, journey: 'existing_user_mak_setup' };

let warnings: jest.SpyInstance;

beforeEach(() => {
  // The runs share the keys "ada:session" and "ada:legacy-bootstrap", so without this a test would
  // find its session already checked by the one before.
  forgetAccountKeyCheck();
  useAppStore.getState().setLegacyMakUpgrade(null);
  warnings = jest.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(() => jest.restoreAllMocks());

/** Runs a check with these answers, and returns what the root layout was asked to do. */
async function run(
  answers: ([status: number, body: object] | Error)[],
  change: Partial<AccountKeyCheck> = {},
) {
  const done: string[] = [];
  const asked: string[] = [];
  globalThis.fetch = async (url, options) => {
    const { Authorization = 'nobody' } = options?.headers as { Authorization?: string };
    asked.push(`${String(url).split('/auth/')[1]} as ${Authorization}`);
    // Answers are used up in order; a request beyond the list gets a 500.
    const answer = answers.shift() ?? [500, {}];
    if (answer instanceof Error) throw answer;
    const [status, body] = answer;
    return new Response(JSON.stringify(body), { status });
  };
  // The stored token has to equal the checked one, because a new key is dropped when the account
  // has changed.
  const { token = 'session' } = change;
  useAppStore.getState().setUser({ uid: 'ada', ovUserId: 'ada', apiSessionToken: token });
  await checkAccountKeyMigration({
    userId: 'ada',
    token,
    phone: '+234803',
    isAdmitted: true,
    isCurrent: () => true,
    actions: {
      leaveRecoveryMode: () => done.push('leave'),
      enterRecoveryMode: (token) => done.push(`enter from "${token}"`),
      requireRecovery: () => done.push('require'),
    },
    ...change,
  });
  return { done, asked, upgrade: useAppStore.getState().legacyMakUpgrade };
}

// The failing service also sends `migrationRequired`, which shows that the fields of a failed
// reply are ignored. In the last case `mak` and `makIssuanceToken` are missing, so nothing is
// handed over.
test.each<[string, [number, object][], string[]]>([
  ['an ended session', [[401, {}]], ['require']],
  ['a service that fails', [[500, { migrationRequired: true }]], []],
  ['nothing to do', [[200, { ok: true }]], ['leave']],
  ['a new verification', [[200, { nextStep: 'reauthenticate' }]], ['require']],
  [
    'a key that is there already',
    [
      [200, { migrationRequired: true }],
      [200, { alreadyHasMak: true }],
    ],
    ['leave'],
  ],
  [
    'a key that did not come',
    [
      [200, { migrationRequired: true }],
      [200, { verificationId: 'v1' }],
    ],
    [],
  ],
])('a session that meets %s', async (_, answers, done) => {
  expect(await run(answers)).toMatchObject({ done, upgrade: null });
});

test('a session is asked about once, and its new key opens the sign-in screen', async () => {
  const answers = (): [number, object][] => [
    [200, { migrationRequired: true }],
    [200, issued],
  ];
  // Without admission the check returns before it remembers the session, so the next run still
  // asks.
  expect((await run(answers(), { isAdmitted: false })).asked).toEqual([]);
  // This run remembers the session and asks for the status, but drops the answer. That is why the
  // run after it asks nothing.
  expect((await run(answers(), { isCurrent: () => false })).done).toEqual([]);
  expect((await run(answers())).asked).toEqual([]);
  forgetAccountKeyCheck();
  expect(await run(answers())).toEqual({
    done: ['enter from "session"'],
    asked: [
      'mak-migration-status as Bearer session',
      'migrate-existing-mak/start as Bearer session',
    ],
    upgrade,
  });
});

test('a key comes through although the network went while it was made', async () => {
  const required: [number, object] = [200, { migrationRequired: true }];
  // The first look, after the status reply, lets the migration start. Any later look would say
  // false, yet the key arrives because handing over compares the stored account instead.
  const looks = [true, false];
  const goesAway = { isCurrent: () => looks.shift() ?? false };
  expect((await run([required, [200, issued]], goesAway)).upgrade).toEqual(upgrade);

  // The key of the first run is still in the store and would hide that the next run brings none.
  useAppStore.getState().setLegacyMakUpgrade(null);
  forgetAccountKeyCheck();
  expect((await run([required, new Error('offline')])).upgrade).toBeNull();
  // No reset is needed before this run: the lost reply made the check forget the session itself.
  expect((await run([required, [200, issued]])).upgrade).toEqual(upgrade);
});

test('an account without a session is known by its push token, and asks again after a failure', async () => {
  const claim = 'migrate-existing-mak/device-claim as nobody';
  const older = { token: '', isAdmitted: false };
  // Without a push token no request is made and the session is forgotten, so the next run can
  // claim.
  expect((await run([], older)).asked).toEqual([]);
  jest.spyOn(push, 'getToken').mockResolvedValue('push token');
  expect((await run([[403, { error: 'Not this phone' }]], older)).asked).toEqual([claim]);
  expect(warnings).toHaveBeenCalledWith(
    '[MAK Migration] legacy bootstrap failed',
    'Not this phone',
  );
  expect(await run([[200, issued]], older)).toEqual({
    done: ['enter from ""'],
    asked: [claim],
    upgrade,
  });
  // After a key has been handed over the session stays remembered, so there is no second claim.
  expect((await run([[200, issued]], older)).asked).toEqual([]);
});
