import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';

/** The error message to show. `fallback` is used for errors without one. */
export const failureText = (error: unknown, fallback: string): string =>
  sanitizeUserFacingError(error instanceof Error ? error.message : '', fallback);
