/*
 * Checks who may open the app and who may work online. Each account goes through
 * canOpenNativeAccount three times: with both flags true for the expected answer, then with either
 * one false, which must refuse it. The online tests give canUseOnlineSession a fixed clock and
 * spoil one condition at a time.
 */
import { canOpenNativeAccount, canUseOnlineSession } from './access';

const id = '0b0f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a11';
/**
 * The spaces around the token must not keep it from matching the session's "secret".
 */
const user = { uid: id, ovUserId: id, apiSessionToken: ' secret ' };
const session = { userId: id, token: 'secret' };
const now = Date.parse('2027-01-01T10:00:00Z');

// The second account has no token, so opening doesn't depend on one.
test.each([
  ['a usual account', user, true],
  ['an id in capital letters', { uid: '', ovUserId: id.toUpperCase() }, true],
  ['an id of version 7', { ...user, ovUserId: id.replace('-4c', '-7c'), uid: '' }, false],
  ['an id of another variant', { ...user, ovUserId: id.replace('-9a', '-ca'), uid: '' }, false],
  ['two ids', { ...user, uid: 'other' }, false],
  ['a revoked phone', { ...user, localAccessRevoked: true }, false],
  ['nobody', null, false],
])('%s opens: %#', (_, account, expected) => {
  expect(canOpenNativeAccount(account, true, true)).toBe(expected);
  expect(canOpenNativeAccount(account, false, true)).toBe(false);
  expect(canOpenNativeAccount(account, true, false)).toBe(false);
});

// A session is over at the very moment of its expiry. A time that can't be parsed sets no limit.
test.each([
  ['later', '2027-01-01T10:00:01Z', true],
  ['now', '2027-01-01T10:00:00Z', false],
  ['at a time that nobody can read', 'soon', true],
])('a session that expires %s', (_, apiSessionExpiresAt, expected) => {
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
