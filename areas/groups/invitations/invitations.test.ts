/*
 * Checks how typed days become hours and which notice an invitation shows, with no server
 * involved.
 */
import { expiryHours, typedDays } from './expiry';
import { stateOfInvitation } from './state';

test.each<[string, number | null]>([
  ['', null],
  ['0.02', null],
  ['0.05', 1],
  ['14', 336],
  ['90', 2160],
  ['90.1', null],
  ['1.2.3', null],
])('invitations for "%s" days stay open for %s hours', (customDays, hours) => {
  expect(expiryHours({ choice: 'custom', customDays })).toBe(hours);
});

test('the field for days takes only digits and points', () => {
  expect(typedDays('1,5 days')).toBe('15');
  expect(typedDays('123.456')).toBe('123.4');
});

const past = '2020-01-01T00:00:00Z';
const future = '2999-01-01T00:00:00Z';

// Only "pending" is measured against the date.
test.each([
  ['PENDING', future, undefined],
  ['pending', past, 'Invitation expired'],
  ['accepted', past, 'Invitation accepted'],
  ['expired', future, 'Invitation expired'],
  ['', future, 'Invitation unavailable'],
])('an invitation that is "%s" until %s shows: %s', (invitation_status, expires_at, title) => {
  expect(stateOfInvitation({ invitation_status, expires_at })?.title).toBe(title);
});
