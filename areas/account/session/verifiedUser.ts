/*
 * Merges a freshly verified identity into the stored account: the server decides id and picture,
 * and its names come before the stored ones.
 */
import type { SessionUser } from '@/store/appStore';
import type { ProfileIdentity } from '../profiles/usersRepository';

/** The stored account with the server's current data and a value in every field. */
export function verifiedUser(
  user: SessionUser,
  identity: ProfileIdentity,
  expiresAt: string,
): SessionUser {
  // Later fields override the spread account. An empty `expiresAt`, as in production, adds no
  // field, so the stored expiry stays. If the identity has "" as `name` and "Ada" as
  // `display_name`, both become "Ada".
  return {
    ...user,
    localAccessRevoked: false,
    ...(expiresAt && { apiSessionExpiresAt: expiresAt }),
    uid: identity.ovUserId,
    ovUserId: identity.ovUserId,
    name: identity.name || identity.display_name || user.name || '',
    display_name: identity.display_name || user.display_name || user.name || '',
    phone: user.phone || '',
    avatar: identity.avatar,
    photo_url: identity.avatar,
    referralCode: user.referralCode || '',
    referredBy: user.referredBy || '',
    status: 'online',
    verified: user.verified === true,
    adminRoles: user.adminRoles ?? [],
    commanderRoles: user.commanderRoles ?? [],
    adminStatus: user.adminStatus || 'none',
    commanderStatus: user.commanderStatus || 'none',
    commanderLevel: user.commanderLevel || 'none',
    commandCenterEnabled: user.commandCenterEnabled === true,
  };
}
