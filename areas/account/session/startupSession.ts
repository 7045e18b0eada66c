import { withDeadline, withSignal } from '@/base/async';
import type { ReplyOf } from '@/contract/api';
import { sessionStatus } from '@/contract/sessionRenewal';
import { ask } from '@/server/ask';
import { serverNow } from '@/server/clock';
import { ServerRefusal } from '@/server/requestErrors';

const verificationDeadline = 12_000;

const needsRenewal = 'Your existing account session requires secure renewal or verification.';

/** The server refused the session; `code` says why. */
export class StartupSessionError extends Error {
  constructor(
    message: string,
    readonly code: string,
    /** Somebody has signed in to the account on another phone since. */
    readonly isOpenElsewhere = false,
  ) {
    super(message);
  }
}

const timedOut = 'Account verification timed out. Check your connection and try again.';

export const withStartupDeadline = <Value>(
  promise: Promise<Value>,
  milliseconds: number,
): Promise<Value> => withDeadline(promise, milliseconds, timedOut);

const withStartupSignal = <Value>(
  milliseconds: number,
  task: (signal: AbortSignal) => Promise<Value>,
): Promise<Value> => withSignal(task, milliseconds, timedOut);

export type IamStatus = ReplyOf<typeof sessionStatus>;

interface StartupSession {
  sessionToken: string;
  userId: string;
  /** Only development servers know the state of sessions. */
  development: boolean;
  resolveIdentity: (signal: AbortSignal) => Promise<string | null>;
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
    // Both at once: an answer may take seconds. What the status says comes first.
    const owner = resolveOwner(session, signal);
    owner.catch(() => {});
    const iamStatus = session.development ? await readStatus(session.sessionToken) : null;
    const userId = await owner;
    return { userId, expiresAt: String(iamStatus?.expiresAt ?? ''), iamStatus };
  });
}

async function readStatus(token: string): Promise<IamStatus> {
  const status = await ask(sessionStatus, {}, { token }).catch((error) => {
    if (!(error instanceof ServerRefusal)) throw error;
    if (error.status !== 401 && error.status !== 403) {
      throw new Error('Authentication service unavailable. Try again.');
    }
    const code = error.code || 'AST_INVALID';
    const isRevoked = code === 'DEVICE_REVOKED' || code === 'AST_REVOKED';
    throw new StartupSessionError(
      isRevoked
        ? 'This account session or device has been revoked. Secure verification is required.'
        : needsRenewal,
      code,
      error.fields.isOpenElsewhere === true,
    );
  });
  const expiry = Date.parse(status.expiresAt);
  if (Number.isNaN(expiry)) {
    throw new StartupSessionError('Session expiry could not be verified.', 'AST_INVALID');
  }
  if (expiry <= serverNow()) throw new StartupSessionError(needsRenewal, 'AST_EXPIRED');
  return status;
}

async function resolveOwner(
  { userId, resolveIdentity }: StartupSession,
  signal: AbortSignal,
): Promise<string> {
  const found = await resolveIdentity(signal).catch(() => {
    throw new Error('Unable to verify your account. Check your connection and try again.');
  });
  const owner = found?.trim();
  // A session without an owner stays without one: retrying would never end.
  if (!owner) throw new StartupSessionError(needsRenewal, 'AST_INVALID');
  if (userId && userId !== owner) {
    throw new Error('Session identity does not match your existing account.');
  }
  return owner;
}
