import { Refusal } from '../area';
import { type Fields, textOf } from '../fields';

export const refuse = (message: string) => new Refusal(400, 'not_accepted', message);

/** A text of the request without the space around it; people write no longer ones. */
export function shortText(fields: Fields, name: string, longest = 200): string {
  const text = textOf(fields[name]);
  if (text.length > longest) throw refuse(`Shorten what is longer than ${longest} characters.`);
  return text;
}

export function countryCode(fields: Fields, name: string): string {
  const code = textOf(fields[name]);
  if (!/^[A-Z]{2}$/.test(code)) throw refuse('Enter countries as two-letter codes.');
  return code;
}

/** One of the values that the server knows. */
export function oneOf<Value extends string>(
  values: readonly Value[],
  given: unknown,
  message: string,
): Value {
  const value = values.find((known) => known === given);
  if (!value) throw refuse(message);
  return value;
}

export function numberWithin(value: unknown, lowest: number, highest: number): number {
  if (typeof value !== 'number' || !(value >= lowest && value <= highest)) {
    throw refuse('The location could not be read. Try again.');
  }
  return value;
}
