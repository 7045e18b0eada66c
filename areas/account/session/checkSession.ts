import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import type { VerifiedSession } from '@/server/access';
import { getProfileIdentityMetadata, type ProfileIdentity } from '../profiles/usersRepository';
import { type RenewalReason, type RenewedSession, renewIamDevice } from './iamDevice';
import {
  type IamStatus,
  StartupSessionError,
  type VerifiedStartup,
  withStartupDeadline,
} from './startupSession';
import { hasStoredExpiryPassed, verifySession } from './verifySession';

const renewalDeadline = 15_000;
const profileDeadline = 8000;

/** Codes that retrying doesn't change. */
const finalCodes = ['AST_EXPIRED', 'AST_REVOKED', 'AST_INVALID', 'AST_MISSING', 'DEVICE_REVOKED'];

const renewalReasons: Record<string, RenewalReason> = {
  AST_EXPIRED: 'expired',
  AST_REVOKED: 'revoked',
};

export type SessionCheck =
  | {
      result: 'verified';
      identity: ProfileIdentity;
      /** Empty in production. */
      expiresAt: string;
      iamStatus: IamStatus | null;
    }
  /** The account should change to this session. */
  | { result: 'renewed'; session: RenewedSession }
  | { result: 'refused'; isDeviceRevoked: boolean; isOpenElsewhere: boolean }
  /** No answer, or none that makes sense: try again later. */
  | { result: 'unclear' }
  /** The account has changed to another session meanwhile. */
  | { result: 'outdated' };

const refused: SessionCheck = {
  result: 'refused',
  isDeviceRevoked: false,
  isOpenElsewhere: false,
};
const unclear: SessionCheck = { result: 'unclear' };
const outdated: SessionCheck = { result: 'outdated' };

/** Checks a session before its first use, and renews it if it is due. */
export async function checkSession(
  session: VerifiedSession,
  isCurrent: () => boolean,
): Promise<SessionCheck> {
  const interrupted = await renew(session, 'resume').catch(() => null);
  if (interrupted) return interrupted;
  if (!isCurrent()) return outdated;

  const profile = readProfile(session.userId);
  let verified: VerifiedStartup;
  try {
    verified = await verifySession(session);
  } catch (error) {
    return isCurrent() ? handleRefusal(session, error) : outdated;
  }
  if (!isCurrent()) return outdated;
  // The production server doesn't tell the expiry: use the one from the sign-in. Only now is the
  // server's time known, and this phone's clock may be wrong.
  if (IS_ORVANTA_PRODUCTION && hasStoredExpiryPassed()) return refused;

  if (verified.iamStatus?.renewalDue === true) {
    const renewed = await renew(session, 'due').catch(() => null);
    if (renewed) return renewed;
    if (!isCurrent()) return outdated;
  }
  const isOwn = verified.userId === session.userId;
  return identify(verified, isOwn ? profile : readProfile(verified.userId));
}

async function renew(
  { userId, token }: VerifiedSession,
  reason: RenewalReason,
): Promise<SessionCheck | null> {
  const session = await withStartupDeadline(renewIamDevice(userId, token, reason), renewalDeadline);
  return session && { result: 'renewed', session };
}

async function handleRefusal(session: VerifiedSession, error: unknown): Promise<SessionCheck> {
  const { code, isOpenElsewhere } =
    error instanceof StartupSessionError ? error : { code: '', isOpenElsewhere: false };
  const reason = renewalReasons[code];
  if (reason) {
    // If the device can't renew the session although it should, the session is refused.
    const renewed = await renew(session, reason).catch(() => refused);
    if (renewed) return renewed;
  }
  if (!finalCodes.includes(code)) return unclear;
  return { result: 'refused', isDeviceRevoked: code === 'DEVICE_REVOKED', isOpenElsewhere };
}

/** Null without an answer. */
const readProfile = (userId: string): Promise<ProfileIdentity | null> =>
  withStartupDeadline(getProfileIdentityMetadata([userId]), profileDeadline).then(
    ([identity]) => identity ?? null,
    () => null,
  );

async function identify(
  { userId, expiresAt, iamStatus }: VerifiedStartup,
  profile: ReturnType<typeof readProfile>,
): Promise<SessionCheck> {
  const identity = await profile;
  if (identity?.ovUserId === userId) return { result: 'verified', identity, expiresAt, iamStatus };
  console.warn(
    '[AuthValidation] profile validation unavailable; online authorization remains blocked.',
  );
  return unclear;
}
