import type { UserDevice, UserSession } from '@/contract/userLookup';
import { describeSession, devicesOfClass, durationText } from './userFacts';

test.each([
  [3725, '1h 2m 5s'],
  [3600, '1h 0m 0s'],
  [125, '2m 5s'],
  [0, '0s'],
])('%d seconds are %s', (seconds, text) => expect(durationText(seconds)).toBe(text));

test('a slot shows every active device, or the last one', () => {
  const device = (device_id: string, is_active: boolean) =>
    ({ device_id, device_class: 'Phone', is_active }) as UserDevice;
  const devices = [device('old', false), device('lost', true), device('new', true)];
  const idsOf = (...given: UserDevice[]) =>
    devicesOfClass(given, 'phone').map((one) => one?.device_id);
  expect(idsOf(...devices)).toEqual(['lost', 'new']);
  expect(idsOf(...devices.slice(0, 1))).toEqual(['old']);
  expect(idsOf()).toEqual([undefined]);
});

test.each([
  ['REVOKED', '2026-01-01', '2026-01-01'],
  ['EXPIRED', null, '2026-01-01'],
  ['ACTIVE', null, '2026-12-01'],
])('a session is %s', (status, revoked_at, expires_at) => {
  const session = { revoked_at, expires_at } as UserSession;
  const { lines, isLive } = describeSession(session, Date.parse('2026-06-01'));
  expect(lines[0]).toContain(status);
  expect(isLive).toBe(status === 'ACTIVE');
});
