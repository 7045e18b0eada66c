/*
 * Checks how amounts are read, shown, added, shared and grouped during typing. Money is a whole
 * number of minor units with its currency, so the cases look at rounding, at the digits of each
 * currency and at the largest integer that counts exactly. Text that isn't clearly an amount must
 * give null.
 */
import {
  addMoney,
  decimalText,
  formatAmount,
  formatMoney,
  formatWithCode,
  majorUnits,
  minorUnits,
  moneyOf,
  parseMoney,
  shareMoney,
  typedMoney,
  typedWhole,
} from './money';

const most = Number.MAX_SAFE_INTEGER;

// The short form leaves out kobo that are zero; the form with the code keeps them.
test.each([
  [0, 'NGN', '₦0', 'NGN 0.00'],
  [1_250_000, 'NGN', '₦12,500', 'NGN 12,500.00'],
  [-125_050, 'NGN', '−₦1,250.50', '−NGN 1,250.50'],
  [5, 'USD', 'USD 0.05', 'USD 0.05'],
  [1500, 'JPY', 'JPY 1,500', 'JPY 1,500'],
  [1500, 'KWD', 'KWD 1.500', 'KWD 1.500'],
  [most, 'NGN', '₦90,071,992,547,409.91', 'NGN 90,071,992,547,409.91'],
])('%s minor units of %s are %s', (minor, currency, short, withCode) => {
  const money = minorUnits(minor, currency);
  // A no-break space would make equal-looking texts differ, so it becomes a plain one.
  expect(
    [formatMoney(money), formatWithCode(money)].map((text) => text.replace('\u00a0', ' ')),
  ).toEqual([short, withCode]);
  // `parseMoney` refuses a minus sign, so only the size of the amount makes the way back.
  expect(parseMoney(decimalText(money).replace('-', ''), currency)?.minor).toBe(Math.abs(minor));
});

test.each([
  ['1,250.50', 125_050],
  [' ₦ 1 250 ', 125_000],
  ['N5,000', 500_000],
  ['NGN 5000.', 500_000],
  ['.5', 50],
  // A digit added to "1,250".
  ['1,2500', 1_250_000],
  ['0', 0],
])('“%s” is read as %s kobo', (text, kobo) => {
  expect(parseMoney(text)).toEqual({ minor: kobo, currency: 'NGN' });
});

// “12,50” could be a decimal comma or a slip in the grouping. The last case is read in naira, and
// its kobo would be a hundred times beyond the exact range.
test.each([
  '',
  ' ',
  '.',
  '₦',
  '12,50',
  '1.250,50',
  '1.005',
  '-5',
  '$5',
  '1e3',
  '5k',
  '٥',
  `${most}`,
])('“%s” is refused rather than guessed', (text) => expect(parseMoney(text)).toBeNull());

test('currencies have the digits of ISO 4217', () => {
  expect(parseMoney('1.5', 'KWD')?.minor).toBe(1500);
  expect(parseMoney('100', 'XOF')?.minor).toBe(100);
  // XOF has no minor digits, so even a zero after the point is refused.
  expect(parseMoney('100.0', 'XOF')).toBeNull();
});

test('decimals of a table become kobo and back, without the faults of floating point', () => {
  // 1.005 * 100 is slightly less than 100.5 in floating point and would round to 100 instead of
  // 101. Halves go away from zero, so -2.675 gives -268.
  expect(
    [1.005, 0.1 + 0.2, 0.1 + 0.2 - 0.3, '89385.00', -2.675].map((n) => moneyOf(n).minor),
  ).toEqual([101, 30, 0, 8_938_500, -268]);
  expect(majorUnits(moneyOf(1250.5))).toBe(1250.5);
  for (const unreadable of ['', 'x', NaN, 1e21])
    expect(() => moneyOf(unreadable)).toThrow(RangeError);
  // Shown, they must not keep a phone from everything else on the screen.
  const shown = ['1250.5', null, 1e17, Infinity].map((amount) => formatAmount(amount));
  expect(shown).toEqual(['₦1,250.50', '₦0', '—', '—']);
});

test('a share is rounded once, and nothing of the whole is lost', () => {
  // 7.5 % of 13.40 is 1.005.
  const { share, rest } = shareMoney(minorUnits(1340), 7.5);
  // The rest is what the rounded share leaves, 1340 - 101 = 1239, so the two add up to the whole.
  expect([share.minor, rest.minor]).toEqual([101, 1239]);
  expect(shareMoney(minorUnits(-1340), 7.5).share.minor).toBe(-101);
  // Multiplying this amount by the percentage as plain numbers would leave the exact range.
  expect(shareMoney(minorUnits(most), 100)).toEqual({
    share: minorUnits(most),
    rest: minorUnits(0),
  });
});

test('sums beyond what counts exactly, and of two currencies, are refused', () => {
  expect(addMoney(minorUnits(1), minorUnits(2), minorUnits(-4))).toEqual(minorUnits(-1));
  expect(() => addMoney(minorUnits(most), minorUnits(1))).toThrow('too large');
  expect(() => addMoney(minorUnits(1), minorUnits(1, 'USD'))).toThrow('NGN and USD');
});

test('an amount is grouped as it is typed, unless that would move the cursor', () => {
  // Each key is added to the text that the key before it gave, as in a field.
  const typed = [...'25000.50'].reduce((text, key) => typedMoney(text, text + key), '');
  expect(typed).toBe('25,000.50');
  expect(typedMoney('25,000', '25,00')).toBe('2,500');
  // Here a digit was put in the middle, so the text stays as typed, wrong grouping included.
  expect(typedMoney('25,000', '215,000')).toBe('215,000');
  expect(typedMoney('25,000', '2,000')).toBe('2,000');
  expect(typedMoney('2', '2x')).toBe('2x');
  expect(typedWhole('₦45,000.00 each')).toBe('45,000');
});
