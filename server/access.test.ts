/*
 * Checks the two gates of access separately: opening the account stored on the phone, and working
 * online with a verified session. The cases vary one shared account and session, and pass a fixed
 * time so that expiry doesn't depend on the clock.
 */
import { canOpenNativeAccount, canUseOnlineSession } from './access';

const id = '0b0f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a11';
/**
 * The spaces are deliberate: the stored token is trimmed before it is compared with the session's.
 */
const user = { uid: id, ovUserId: id, apiSessionToken: ' secret ' };
const session = { userId: id, token: 'secret' };
const now = Date.parse('2027-01-01T10:00:00Z');

// Where the id itself is altered, `uid` is emptied, so that the refusal comes from the id's form
// and not from two ids that differ.
test.each([
  ['a usual account', true, user],
  ['an id in capital letters', true, { uid: '', ovUserId: id.toUpperCase() }],
  ['an id of version 7', false, { ...user, ovUserId: id.replace('-4c', '-7c'), uid: '' }],
  ['an id of another variant', false, { ...user, ovUserId: id.replace('-9a', '-ca'), uid: '' }],
  ['two ids', false, { ...user, uid: 'other' }],
  ['a revoked phone', false, { ...user, localAccessRevoked: true }],
  ['nobody', false, null],
])('%s opens: %s', (_, expected, account) => {
  expect(canOpenNativeAccount(account, true, true)).toBe(expected);
  expect(canOpenNativeAccount(account, false, true)).toBe(false);
  expect(canOpenNativeAccount(account, true, false)).toBe(false);
});

// A session ends at the very moment of its expiry, while "soon" parses to NaN and so sets no end.
test.each([
  ['later', true, '2027-01-01T10:00:01Z'],
  ['now', false, '2027-01-01T10:00:00Z'],
  ['at a time that nobody can read', true, 'soon'],
])('a session that expires %s counts: %s', (_, expected, apiSessionExpiresAt) => {
  const account = { ...user, apiSessionExpiresAt };
  expect(canUseOnlineSession(account, session, true, now)).toBe(expected);
});

test('online work needs the network and the very session that was verified', () => {
  expect(canUseOnlineSession(user, session, false, now)).toBe(false);
  expect(canUseOnlineSession(user, null, true, now)).toBe(false);
  expect(canUseOnlineSession(user, { ...session, token: 'older' }, true, now)).toBe(false);
  expect(canUseOnlineSession({ ...user, localAccessRevoked: true }, session, true, now)).toBe(
    false,
  );
});
