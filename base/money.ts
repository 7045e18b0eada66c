/**
 * An amount in whole minor units, such as kobo. Up to 2^53 − 1 of them count exactly; the functions
 * below throw a RangeError rather than go beyond.
 */
export interface Money {
  readonly minor: number;
  /** ISO 4217 */
  readonly currency: string;
}

/** From ISO 4217, as phones disagree. All other currencies have two digits. */
const currenciesByDigits: [digits: number, codes: string][] = [
  [0, 'BIF CLP DJF GNF ISK JPY KMF KRW PYG RWF UGX UYI VND VUV XAF XOF XPF'],
  [3, 'BHD IQD JOD KWD LYD OMR TND'],
  [4, 'CLF UYW'],
];

const digitsOfCurrency = new Map(
  currenciesByDigits.flatMap(([digits, codes]) => codes.split(' ').map((code) => [code, digits])),
);

const minorDigitsOf = (currency: string): number => digitsOfCurrency.get(currency) ?? 2;

/** Kobo, unless another currency is named. */
export function minorUnits(minor: number, currency = 'NGN'): Money {
  if (!Number.isSafeInteger(minor)) throw new RangeError('This amount is too large.');
  return { minor, currency };
}

const tenToThe = (digits: number) => BigInt(`1${'0'.repeat(digits)}`);

/**
 * The decimal times the factor, rounded to a whole number. The decimal counts as it is written: in
 * floating point, 1.005 × 100 is less than 100.5.
 */
function scaled(decimal: number | string, factor: bigint, divisor = BigInt(1)): number {
  // What floating point leaves of a difference, such as 5e-17, is nothing.
  const isNothing = typeof decimal === 'number' && Math.abs(decimal) < 1e-6;
  const [, whole, decimals = ''] =
    /^(-?\d+)(?:\.(\d+))?$/.exec(isNothing ? '0' : `${decimal}`) ?? [];
  if (!whole) throw new RangeError(`This isn't an amount: ${decimal}`);
  const twice = BigInt(whole + decimals) * factor * BigInt(2);
  const parts = divisor * tenToThe(decimals.length);
  // Halves are rounded away from zero, so that a refund is as large as its charge.
  return Number((twice + (twice < 0 ? -parts : parts)) / (parts * BigInt(2)));
}

/** From naira with decimals, as tables and records keep them. */
export const moneyOf = (amount: number | string, currency = 'NGN'): Money =>
  minorUnits(scaled(amount, tenToThe(minorDigitsOf(currency))), currency);

/** Naira with decimals, for tables and records. */
export const majorUnits = (money: Money): number => Number(decimalText(money));

export const addMoney = (first: Money, ...others: Money[]): Money =>
  others.reduce((sum, { minor, currency }) => {
    if (currency !== sum.currency) {
      throw new RangeError(`${sum.currency} and ${currency} can't be added.`);
    }
    return minorUnits(sum.minor + minor, currency);
  }, first);

export const subtractMoney = (money: Money, { minor, currency }: Money): Money =>
  addMoney(money, { minor: -minor, currency });

/** A part, rounded to the nearest minor unit, and what remains: together they are the whole. */
export function shareMoney(money: Money, percent: number): { share: Money; rest: Money } {
  const minor = scaled(percent, BigInt(money.minor), BigInt(100));
  const share = minorUnits(minor, money.currency);
  return { share, rest: subtractMoney(money, share) };
}

/** "1250.50", as it stands in a field that is being edited. */
export function decimalText({ minor, currency }: Money): string {
  const digits = minorDigitsOf(currency);
  const text = String(Math.abs(minor)).padStart(digits + 1, '0');
  const whole = text.slice(0, text.length - digits);
  return (minor < 0 ? '-' : '') + (digits ? `${whole}.${text.slice(-digits)}` : whole);
}

const inGroups = (decimal: string) => decimal.replace(/\d(?=(\d{3})+(\.|$))/g, '$&,');

/** 1,234 */
export const formatCount = (count: number): string => inGroups(String(count));

const written = (prefix: string, { minor, currency }: Money) =>
  (minor < 0 ? '−' : '') + prefix + inGroups(decimalText({ minor: Math.abs(minor), currency }));

/** "NGN 1,250.00", for people of several countries. */
export const formatWithCode = (money: Money): string => written(`${money.currency}\u00a0`, money);

/** "₦12,500", and "₦1,250.50" if there are kobo. Other currencies have their code. */
export const formatMoney = (money: Money): string =>
  money.currency === 'NGN' ? written('₦', money).replace(/\.00$/, '') : formatWithCode(money);

/** The same from a decimal, as somebody may have written it. "—" stands for what can't be an amount. */
export function formatAmount(amount: unknown, currency = 'NGN', format = formatMoney): string {
  try {
    return format(moneyOf(Number(amount) || 0, currency));
  } catch {
    return '—';
  }
}

/** Only groups of three have a comma or space before them, so "12,50" isn't taken for 1,250. */
const typedAmount = /^(\d+(?:[, ]\d{3,})*)?(?:\.(\d*))?$/;

/** What somebody has typed, like "₦1,250.50" or "1 250"; null if it can't be read for certain. */
export function parseMoney(text: string, currency = 'NGN'): Money | null {
  const sign = currency === 'NGN' ? /^(₦|NGN|N)\s*/i : new RegExp(`^${currency}\\s*`, 'i');
  const bare = text.trim().replace(sign, '').replace(/\s+/g, ' ');
  const [, whole = '', decimals = ''] = typedAmount.exec(bare) ?? [];
  if (!(whole || decimals) || decimals.length > minorDigitsOf(currency)) return null;
  try {
    return moneyOf(`${whole.replace(/\D/g, '') || 0}.${decimals || 0}`, currency);
  } catch {
    return null; // Too large.
  }
}

/** The same for an amount without decimals. Those of a pasted "45,000.00" don't become part of it. */
export const typedWhole = (text: string): string =>
  text.replace(/(\d)\.\d*/g, '$1').replace(/[^\d,]/g, '');

/** What a field shows after a key: "25000" becomes "25,000". */
export function typedMoney(before: string, now: string): string {
  // A change in the middle stays as it is, or the cursor would jump to the end.
  const isAtEnd = now.startsWith(before) || before.startsWith(now);
  return isAtEnd && /^[\d,]+(\.\d*)?$/.test(now) ? inGroups(now.replace(/,/g, '')) : now;
}
