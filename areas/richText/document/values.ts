/** Any value as text, cut to a length; "" for lists and objects. */
export function cleanString(value: unknown, maxLength = 4096): string {
  if (value === undefined || value === null || typeof value === 'object') return '';
  return String(value).slice(0, maxLength);
}

/** Null and blank texts count as 0, `undefined` as no number. */
export function readNumber(value: unknown): number | null {
  if (typeof value === 'object' && value !== null) return null;
  const number = Number(value);
  return Number.isFinite(number) ? number : null;
}

/** A number brought into a range, or the default where there is none. */
export function cleanNumber<Default extends number | null = null>(
  value: unknown,
  min: number,
  max: number,
  byDefault: Default = null as Default,
): number | Default {
  const number = readNumber(value);
  return number === null ? byDefault : Math.min(Math.max(number, min), max);
}

const colorPattern = /^#[0-9a-f]{3,8}$/i;

export const cleanColor = (value: unknown): string | undefined =>
  typeof value === 'string' && colorPattern.test(value) ? value : undefined;

export const oneOf = <Choice extends string>(
  choices: readonly Choice[],
  value: unknown,
): Choice | undefined => choices.find((choice) => choice === value);

const maxInlinePicture = 17_000_000;
const inlinePicture = /^data:image\/[a-z0-9.+-]+;base64,/i;
const sharedAddress = /^(https?|mailto|tel):/i;
const localAddress = /^(file:|content:|blob:|data:image\/)/i;

/** The address if it is safe to open, else null. `allowsLocal` admits files of this phone. */
export function safeUrl(value: unknown, allowsLocal = false): string | null {
  if (allowsLocal && typeof value === 'string' && inlinePicture.test(value)) {
    return value.length <= maxInlinePicture ? value : null;
  }
  const address = cleanString(value).trim();
  const isSafe = sharedAddress.test(address) || (allowsLocal && localAddress.test(address));
  return isSafe ? address : null;
}
