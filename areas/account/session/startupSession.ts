import { withDeadline, withSignal } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';

const verificationDeadline = 12_000;

const needsRenewal = 'Your existing account session requires secure renewal or verification.';

/** The server refused the session; `code` says why. */
export class StartupSessionError extends Error {
  constructor(
    message: string,
    readonly code: string,
  ) {
    super(message);
  }
}

const timedOut = 'Account verification timed out. Check your connection and try again.';

export const withStartupDeadline = <Value>(
  promise: Promise<Value>,
  milliseconds: number,
): Promise<Value> => withDeadline(promise, milliseconds, timedOut);

export const withStartupSignal = <Value>(
  milliseconds: number,
  task: (signal: AbortSignal) => Promise<Value>,
): Promise<Value> => withSignal(task, milliseconds, timedOut);

/** The server's answer about a session, unchecked. */
export interface IamStatus {
  ok?: unknown;
  code?: unknown;
  expiresAt?: unknown;
  sessionId?: unknown;
  renewalDue?: unknown;
  renewalEnabled?: unknown;
}

export const readJson = async (response: Response): Promise<Fields> =>
  fieldsOf(await response.json().catch(() => null));

interface StartupSession {
  sessionToken: string;
  userId: string;
  /** Only development servers answer at `statusUrl`. */
  development: boolean;
  statusUrl: string;
  resolveIdentity: (signal: AbortSignal) => PromiseLike<{ data: unknown; error: unknown }>;
}

export interface VerifiedStartup {
  userId: string;
  /** Empty in production. */
  expiresAt: string;
  iamStatus: IamStatus | null;
}

/** Checks that the stored session is valid and belongs to the stored account. */
export function verifyStartupSession(session: StartupSession): Promise<VerifiedStartup> {
  return withStartupSignal(verificationDeadline, async (signal) => {
    const iamStatus = session.development ? await readStatus(session, signal) : null;
    const userId = await resolveOwner(session, signal);
    return { userId, expiresAt: String(iamStatus?.expiresAt ?? ''), iamStatus };
  });
}

export const fetchStatus = (statusUrl: string, sessionToken: string, signal: AbortSignal) =>
  fetch(statusUrl, { headers: { Authorization: `Bearer ${sessionToken}` }, signal });

async function readStatus(
  { statusUrl, sessionToken }: StartupSession,
  signal: AbortSignal,
): Promise<IamStatus> {
  const response = await fetchStatus(statusUrl, sessionToken, signal);
  const status: IamStatus = await readJson(response);
  if (response.status === 401 || response.status === 403) {
    const code = String(status.code || 'AST_INVALID');
    const isRevoked = code === 'DEVICE_REVOKED' || code === 'AST_REVOKED';
    throw new StartupSessionError(
      isRevoked
        ? 'This account session or device has been revoked. Secure verification is required.'
        : needsRenewal,
      code,
    );
  }
  if (!response.ok || status.ok !== true) {
    throw new Error('Authentication service unavailable. Try again.');
  }
  const expiry = Date.parse(String(status.expiresAt));
  if (Number.isNaN(expiry)) {
    throw new StartupSessionError('Session expiry could not be verified.', 'AST_INVALID');
  }
  if (expiry <= Date.now()) throw new StartupSessionError(needsRenewal, 'AST_EXPIRED');
  return status;
}

async function resolveOwner(
  { userId, resolveIdentity }: StartupSession,
  signal: AbortSignal,
): Promise<string> {
  const { data, error } = await resolveIdentity(signal);
  if (error) {
    throw new Error('Unable to verify your account. Check your connection and try again.');
  }
  const owner = String(data ?? '').trim();
  // A session without an owner stays without one: retrying would never end.
  if (!owner) throw new StartupSessionError(needsRenewal, 'AST_INVALID');
  if (userId && userId !== owner) {
    throw new Error('Session identity does not match your existing account.');
  }
  return owner;
}
