/*
 * Checks how typed terms become the terms to send, how earlier terms fill a form again, and how
 * amounts read. Timers and the date are faked, so "future" means the same in each run. Times are
 * built and compared in local time, so the results don't depend on the time zone. The one test
 * that moves the server's clock sets it back itself.
 */
import type { OfferedTerms } from '@/contract/kelbo/terms';
import { baseLine, draftTerms, money, parseKelboExpiry, startForm } from './terms';

/**
 * Months count from 0, so this is 1 March 2027, 12:30:20. The 20 seconds matter: "12:30" is
 * already past and "12:31" is not.
 */
const now = new Date(2027, 2, 1, 12, 30, 20);

beforeEach(() => {
  jest.useFakeTimers({ now });
});
afterEach(() => jest.useRealTimers());

/**
 * A form that is valid as it stands, with spaces around some texts to show that they are trimmed.
 * `line` changes its only item, `others` the form itself.
 */
const form = (line: object = {}, others: object = {}) => ({
  ...startForm('NGN'),
  scope: ' Gowns ',
  deliveryTerms: 'Half on order',
  lines: [{ ...baseLine(), label: ' Gown ', price: ' 28500 ', ...line }],
  ...others,
});

test('amounts have the digits of their currency, and are exact up to the largest', () => {
  expect(money(0, 'NGN')).toBe('NGN\u00a00.00');
  expect(money(1500, 'JPY')).toBe('JPY\u00a01,500');
  expect(money(1500, 'KWD')).toBe('KWD\u00a01.500');
  expect(money(Number.MAX_SAFE_INTEGER, 'NGN')).toBe('NGN\u00a090,071,992,547,409.91');
});

// Null stands for a refused price. One minor unit above the largest safe integer is refused
// instead of rounded.
test.each([
  ['NGN', '28500', 2_850_000],
  ['NGN', '0', 0],
  ['NGN', '0.07', 7],
  ['KWD', '1.5', 1500],
  ['JPY', '100', 100],
  ['NGN', '90071992547409.91', Number.MAX_SAFE_INTEGER],
  ['NGN', '90071992547409.92', null],
  ['KWD', '1.2345', null],
  ['JPY', '100.0', null],
  ['NGN', '12,500', 1_250_000],
  ['NGN', '1,250,000.50', 125_000_050],
  ['NGN', '12,5', null],
  ['NGN', '1250,000', null],
  ['NGN', '1,2500', null],
  ['NGN', '-1', null],
  ['NGN', '.5', null],
  ['NGN', '5.', null],
  ['NGN', '', null],
])('a price in %s of "%s" is %s', (currency, price, minor) => {
  const read = () => draftTerms(form({ price }), currency).lines[0]?.unitAmountMinor;
  if (minor === null) expect(read).toThrow('valid unit price for item 1.');
  else expect(read()).toBe(minor);
});

// Leading zeros are fine, but a space is not: unlike the price, the quantity isn't trimmed.
test.each([
  ['1000000', 1_000_000],
  ['007', 7],
  ['1000001', null],
  ['0', null],
  [' 1', null],
  ['1.5', null],
])('a quantity of "%s" is %s', (quantity, count) => {
  // A function, so that `toThrow` can call it and catch the failure.
  const read = () => draftTerms(form({ quantity }), 'NGN').lines[0]?.quantity;
  if (count === null) expect(read).toThrow('whole quantity');
  else expect(read()).toBe(count);
});

test('the expiry is a real time on this phone, later than now', () => {
  expect(parseKelboExpiry('2027-03-01 12:31')).toEqual(new Date(2027, 2, 1, 12, 31));
  // Each breaks one rule: 31 April, for example, rolls over to 1 May, which no longer matches the
  // typed text.
  for (const text of [
    '2027-03-01 12:30',
    '2027-04-31 10:00',
    '2027-13-01 10:00',
    '2027-04-01 24:00',
    '2027-04-01 9:00',
    '2027-04-01 09:00 ',
    '',
  ]) {
    expect(() => parseKelboExpiry(text)).toThrow('Enter a future date and time');
  }
});

test('what is still valid is a question of the server’s clock, not of this phone’s', () => {
  const { noteServerTime } = jest.requireActual<typeof import('@/server/clock')>('@/server/clock');
  const tell = (time: Date) =>
    noteServerTime(new Response('', { headers: { date: time.toUTCString() } }), Date.now());
  // The server is now at 14:00 while the phone stays at 12:30, so 13:30 is past for one and ahead
  // for the other.
  tell(new Date(2027, 2, 1, 14, 0));
  try {
    expect(() => parseKelboExpiry('2027-03-01 13:30')).toThrow('future');
    expect(startForm('NGN').expiresAt).toBe('2027-03-02 14:00');
  } finally {
    // In `finally`, so that a failed expectation doesn't leave later tests with the moved clock.
    tell(now);
  }
  expect(parseKelboExpiry('2027-03-01 13:30')).toBeInstanceOf(Date);
});

test('the first thing that is wrong is said, beginning with the expiry', () => {
  expect(() => draftTerms(form({}, { expiresAt: 'soon', scope: '' }), 'NGN')).toThrow('future');
  expect(() => draftTerms(form({ label: '' }, { scope: ' ' }), 'NGN')).toThrow('scope');
  // Items 2 and 3 are both empty, and the message names the first of them, counted from 1.
  const lines = [form().lines[0], baseLine(), baseLine()];
  expect(() => draftTerms(form({}, { lines }), 'NGN')).toThrow('item 2.');
});

test('a form begins with earlier terms, but not with prices of another currency', () => {
  const terms: OfferedTerms = {
    ...draftTerms(form(), 'NGN'),
    expiresAt: new Date(2027, 3, 2, 9, 5, 59).toISOString(),
  };
  // The 59 seconds are dropped, as the form's text ends with the minutes.
  const again = startForm('NGN', terms);
  expect(again).toMatchObject({ scope: 'Gowns', expiresAt: '2027-04-02 09:05' });
  expect(again.lines).toMatchObject([{ label: 'Gown', quantity: '1', price: '28500.00' }]);
  expect(startForm('KWD', terms).lines).toMatchObject([{ label: 'Gown', price: '' }]);
  // An expiry that has passed isn't taken over; the form proposes 24 hours from now instead.
  const past = startForm('NGN', { ...terms, expiresAt: '2020-01-01T00:00:00Z' });
  expect(past.expiresAt).toBe('2027-03-02 12:30');
});
