/** A record from outside, whose values are not checked yet. */
export type Fields = Record<string, unknown>;

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {});

const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/** Check before querying rows by id: the server rejects other texts. */
export const isUuid = (value: unknown): value is string =>
  typeof value === 'string' && uuid.test(value);
