import type { Fields } from '@/contract/fields';

export { type Fields, fieldsOf, isFields } from '@/contract/fields';

/** The value of the first name that has one. 0 and false count as values. */
export function firstOf(fields: Fields, ...names: string[]): unknown {
  for (const name of names) {
    const value = fields[name];
    if (value !== undefined && value !== null && value !== '') return value;
  }
  return undefined;
}

export const firstText = (fields: Fields, ...names: string[]): string =>
  String(firstOf(fields, ...names) ?? '').trim();

/** The first truthy value, or else the last one. The type isn't checked. */
export const firstSet = <Value = string>(...values: unknown[]) =>
  (values.find(Boolean) ?? values.at(-1)) as Value;

/** A text or number as text; "" for anything else. */
export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

export const numberOf = (value: unknown): number => Number(value) || 0;

/** Milliseconds from a number, a date or its text; NaN for anything else. */
export function timeOf(value: unknown): number {
  if (typeof value === 'number') return value;
  return typeof value === 'string' || value instanceof Date ? new Date(value).getTime() : NaN;
}

export const isoTime = (value: unknown): string => new Date(timeOf(value)).toISOString();

const uuid = /^[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}$/i;

/** The server refuses queries for an id of any other form. */
export const isUuid = (value: unknown): value is string =>
  typeof value === 'string' && uuid.test(value);
