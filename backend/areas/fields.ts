export { type Fields, fieldsOf, isFields, isUuid } from '../../contract/fields';

/**
 * Anything but a string, null included, becomes an empty string.
 */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');
