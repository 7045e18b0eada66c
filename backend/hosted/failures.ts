interface DatabaseError {
  code: string;
  message: string;
  detail?: string;
  hint?: string;
}

export function isDatabaseError(error: unknown): error is DatabaseError {
  const code = (error as DatabaseError | null)?.code;
  return typeof code === 'string' && /^(?=.*\d)[0-9A-Z]{5}$/.test(code);
}

/**
 * True if the client sent malformed JSON, a malformed address, or a value that doesn't fit its
 * column.
 */
export function isUnreadable(error: unknown): boolean {
  const isMalformed = error instanceof SyntaxError || error instanceof URIError;
  return isMalformed || (isDatabaseError(error) && /^(22|54001)/.test(error.code));
}

/**
 * A text for the log. Database errors contain the statement's values, such as tokens, numbers and
 * messages, which must not be logged.
 */
export function describeFailure(error: unknown): string {
  if (isUnreadable(error)) return 'unreadable data';
  if (isDatabaseError(error)) return `${error.code} ${error.message}`;
  return error instanceof Error ? (error.stack ?? error.message) : String(error);
}
