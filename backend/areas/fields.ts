export { type Fields, fieldsOf, isFields } from '../../contract/fields';

export const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

export const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;
