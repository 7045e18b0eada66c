import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';

/** What a failure says to the person; `fallback` is for those without words of their own. */
export const failureText = (error: unknown, fallback: string): string =>
  sanitizeUserFacingError(error instanceof Error ? error.message : '', fallback);
