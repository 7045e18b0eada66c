import { isConnectionError, sanitizeUserFacingError } from './alerts/userFacingError';
import { fieldsOf } from './fields';

/** Without a connection; not allowed; or anything else. */
export type FailureKind = 'offline' | 'refused' | 'failed';

export interface Failure {
  kind: FailureKind;
  /** For people: the server's own words, if it gave any. */
  message: string;
}

/** Its message was written for people by the part that throws it, and is shown as it is. */
export class PlainFailure extends Error {}

/** The database's code for rows and functions that a person may not use. */
export const notAllowedCode = '42501';

/** Whether the same may work a moment later, without anybody doing something. */
export function mayPass(error: unknown): boolean {
  const { code, status } = fieldsOf(error);
  return code !== notAllowedCode && !(Number(status) >= 400 && Number(status) < 500);
}

const programmingErrors = /^(Type|Reference|Syntax|Range)Error$/;

/** What an error means to the person. `fallback` is shown for errors without words for people. */
export function failureOf(error: unknown, fallback: string): Failure {
  const { code, status } = fieldsOf(error);
  const hasWords = error instanceof Error && !programmingErrors.test(error.name);
  const message =
    error instanceof PlainFailure
      ? error.message || fallback
      : sanitizeUserFacingError(hasWords ? error.message : error, fallback);
  if (isConnectionError(error)) return { kind: 'offline', message };
  const isRefused = code === notAllowedCode || status === 403;
  return { kind: isRefused ? 'refused' : 'failed', message };
}
