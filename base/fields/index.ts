import type { Fields } from '@/contract/fields';

export { type Fields, fieldsOf, isFields, isUuid } from '@/contract/fields';

/** The value under the first of these names that says something. Zero and false do. */
export function firstOf(fields: Fields, ...names: string[]): unknown {
  for (const name of names) {
    const value = fields[name];
    if (value !== undefined && value !== null && value !== '') return value;
  }
  return undefined;
}

export const firstText = (fields: Fields, ...names: string[]): string =>
  String(firstOf(fields, ...names) ?? '').trim();

/**
 * The first of these values that is neither empty nor zero nor false; else the last one. Their type
 * is the caller's word: nothing checks it.
 */
export const firstSet = <Value = string>(...values: unknown[]) =>
  (values.find(Boolean) ?? values.at(-1)) as Value;

/** A text or a number as it is; "" for anything else. */
export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

export const numberOf = (value: unknown): number => Number(value) || 0;

/** Milliseconds, from a number of them or from the text of a date; NaN for anything else. */
export function timeOf(value: unknown): number {
  if (typeof value === 'number') return value;
  return typeof value === 'string' || value instanceof Date ? new Date(value).getTime() : NaN;
}

export const isoTime = (value: unknown): string => new Date(timeOf(value)).toISOString();

/**
 * Whether two plain values say the same, at any depth. Missing, undefined and null are the same.
 */
export function isSame(one: unknown, other: unknown): boolean {
  if ((one ?? null) === (other ?? null)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  if (Array.isArray(one) !== Array.isArray(other)) return false;
  const [fields, others] = [one as Fields, other as Fields];
  return Object.keys({ ...fields, ...others }).every((name) => isSame(fields[name], others[name]));
}
