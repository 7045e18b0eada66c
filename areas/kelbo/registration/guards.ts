/*
 * Decides whether somebody may apply for a business or edit one, from plain values and without
 * asking the server. `preparedAccess` brings the verification access into the shape that the first
 * check takes.
 */
import type { HumanVerificationAccess } from '@/areas/verification/access';
import { serverNow } from '@/server/clock';

interface PreparedAccess {
  caseId?: string | null;
  fullVerified?: boolean;
  popActive?: boolean;
  /**
   * Counts only together with `popActive`, and must lie ahead of the server's time. Without a
   * date, parsing gives NaN, and the comparison is false.
   */
  popExpiresAt?: string | null;
}

/**
 * Null and undefined become an empty text, not the words "null" or "undefined", which would pass
 * as filled in.
 */
const plain = (value: unknown): string => String(value ?? '').trim();

/** Whether the person may apply for a business of this name. */
export const canPrepareKelboBusinessApplication = (
  userId: string | null | undefined,
  legalName: string | null | undefined,
  category: string | null | undefined,
  { caseId, fullVerified, popActive, popExpiresAt }: PreparedAccess,
): boolean =>
  [userId, legalName, category, caseId].every((value) => plain(value) !== '') &&
  (fullVerified === true || (popActive === true && Date.parse(plain(popExpiresAt)) > serverNow()));

/**
 * Both ids are trimmed before they are compared, and an empty user never matches.
 */
export const canPrepareKelboOwnerEdit = (
  userId: string | null | undefined,
  business: { id?: string; owner_user_id?: string } | null | undefined,
): boolean =>
  plain(userId) !== '' && Boolean(business?.id) && plain(business?.owner_user_id) === plain(userId);

export const preparedAccess = ({
  case: current,
  fullVerified,
  popActive,
}: HumanVerificationAccess): PreparedAccess => ({
  caseId: current?.id,
  fullVerified,
  popActive,
  popExpiresAt: current?.pop?.expires_at,
});
