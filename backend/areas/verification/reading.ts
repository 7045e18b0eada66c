/*
 * Reads single values from requests and refuses with status 400 what doesn't fit, so that the
 * callers get values of a known type and range. The helpers throw and return no error values.
 */
import { Refusal } from '../area';
import type { ApiRequest } from '../request';

export const refuse = (message: string) => new Refusal(400, 'not_accepted', message);

const longestText = 200;

/** Trimmed. Refuses long texts. */
export function shortText<Request extends object>(
  request: ApiRequest<Request>,
  name: keyof Request & string,
): string {
  // 200 characters pass, 201 don't.
  const text = request.text(name);
  if (text.length > longestText) {
    throw refuse(`Shorten what is longer than ${longestText} characters.`);
  }
  return text;
}

export function countryCode<Request extends object>(
  request: ApiRequest<Request>,
  name: keyof Request & string,
): string {
  // Capitals only: "NG" passes, "ng" doesn't.
  const code = request.text(name);
  if (!/^[A-Z]{2}$/.test(code)) throw refuse('Enter countries as two-letter codes.');
  return code;
}

/** Refuses all other values. */
export function oneOf<Value extends string>(
  values: readonly Value[],
  given: unknown,
  message: string,
): Value {
  // Returns the listed value, not the given one, which gives the unknown input its type without a
  // cast.
  const value = values.find((known) => known === given);
  if (!value) throw refuse(message);
  return value;
}

export function numberWithin(value: unknown, lowest: number, highest: number): number {
  // Written as a negation because comparisons with NaN are false: this way NaN is refused, too.
  // Both limits are allowed.
  if (typeof value !== 'number' || !(value >= lowest && value <= highest)) {
    throw refuse('The location could not be read. Try again.');
  }
  return value;
}
