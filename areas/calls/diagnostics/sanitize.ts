const secretName = /authorization|token|secret|password|credential|cookie|api[-_]?key/i;

const maxTextLength = 1200;
const maxListLength = 30;

/** Removes secrets by the names of their fields, and shortens texts and lists. */
export function sanitize(value: unknown, name = '', parents: readonly object[] = []): unknown {
  if (secretName.test(name)) return '[REDACTED]';
  if (typeof value === 'string') return value.slice(0, maxTextLength);
  if (['number', 'boolean', 'undefined'].includes(typeof value) || value === null) return value;
  if (typeof value !== 'object') return String(value);
  // Media objects refer to each other.
  if (parents.includes(value)) return '[CIRCULAR]';
  const inside = [...parents, value];
  if (Array.isArray(value)) {
    return value.slice(0, maxListLength).map((item) => sanitize(item, '', inside));
  }
  const fields = Object.entries(value);
  return Object.fromEntries(fields.map(([key, field]) => [key, sanitize(field, key, inside)]));
}
