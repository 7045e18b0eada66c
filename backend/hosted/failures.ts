interface DatabaseError {
  code: string;
  message: string;
  detail?: string;
  hint?: string;
}

export function isDatabaseError(error: unknown): error is DatabaseError {
  const code = (error as DatabaseError | null)?.code;
  return typeof code === 'string' && /^[0-9A-Z]{5}$/.test(code);
}

/** The caller sent something that isn't JSON, no address, or no value for its column. */
export function isUnreadable(error: unknown): boolean {
  const isMalformed = error instanceof SyntaxError || error instanceof URIError;
  return isMalformed || (isDatabaseError(error) && error.code.startsWith('22'));
}

/**
 * For the log. The database's errors carry the values of their statement: tokens, numbers, and what
 * people wrote. None of these may stay behind.
 */
export function describeFailure(error: unknown): string {
  if (isUnreadable(error)) return 'unreadable data';
  if (isDatabaseError(error)) return `${error.code} ${error.message}`;
  return error instanceof Error ? (error.stack ?? error.message) : String(error);
}
