/*
 * Checks the functions of userFacts on plain values, without a server: how durations read, which
 * device stands for a slot, and which status a session has at a given moment.
 */
import type { UserDevice, UserSession } from '@/contract/userLookup';
import { describeSession, deviceOfClass, durationText } from './userFacts';

test.each([
  [3725, '1h 2m 5s'],
  [3600, '1h 0m 0s'],
  [125, '2m 5s'],
  [0, '0s'],
])('%d seconds are %s', (seconds, text) => expect(durationText(seconds)).toBe(text));

test('a slot shows its active device', () => {
  // Only the fields that deviceOfClass reads are filled in, hence the cast. The capital in 'Phone'
  // shows that the class is matched whatever its case.
  const device = (device_id: string, is_active: boolean) =>
    ({ device_id, device_class: 'Phone', is_active }) as UserDevice;
  const devices = [device('old', false), device('new', true)];
  expect(deviceOfClass(devices, 'phone')?.device_id).toBe('new');
  expect(deviceOfClass(devices.slice(0, 1), 'phone')?.device_id).toBe('old');
  expect(deviceOfClass(devices, 'tablet')).toBeUndefined();
});

// The first session has also run out by June, so it proves that REVOKED wins over EXPIRED.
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
