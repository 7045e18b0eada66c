import type { IdentityPatch, ProfileIdentityEntry, SessionUser } from './appStore.types';

type Identities = Record<string, ProfileIdentityEntry>;

/** The first value that says something, as text. */
const firstFilled = (...values: unknown[]): string => String(values.find(Boolean) ?? '');

const timeOrNow = (value: unknown): number => Number(value) || Date.now();

/** The account as it is stored, with its referral fields under one name. */
export function withReferral(user: SessionUser): SessionUser {
  return {
    ...user,
    referralCode: firstFilled(user.referralCode, user.referral_code),
    referredBy: firstFilled(user.referredBy, user.referred_by),
  };
}

/**
 * Keeps the own entry in step with the account. With `keepOld` it keeps what the account leaves
 * empty.
 */
export function withOwnIdentity(
  identities: Identities,
  user: SessionUser,
  { keepOld }: { keepOld: boolean },
): Identities {
  const id = firstFilled(user.ovUserId, user.uid).trim();
  if (!id) return identities;
  const old = identities[id];
  const kept = keepOld ? old : undefined;
  const entry = {
    ...old,
    ovUserId: id,
    name: firstFilled(user.name, kept?.name),
    avatar: firstFilled(user.avatar, user.photo_url, kept?.avatar),
    updatedAt: Date.now(),
  };
  return { ...identities, [id]: entry };
}

export function withIdentities(
  identities: Identities,
  items: readonly IdentityPatch[],
): Identities {
  const merged = { ...identities };
  for (const item of items) {
    const id = firstFilled(item.ovUserId, item.uid, item.id).trim();
    if (!id) continue;
    const old = merged[id];
    merged[id] = {
      ...old,
      ovUserId: id,
      name: firstFilled(item.name, item.display_name, old?.name),
      avatar: firstFilled(item.avatar, item.photo_url, old?.avatar),
      updatedAt: timeOrNow(item.updatedAt),
    };
  }
  return merged;
}

export function withIdentity(identities: Identities, id: string, patch: IdentityPatch): Identities {
  const old = identities[id] ?? { name: '', avatar: '' };
  const entry = { ...old, ...patch, ovUserId: id, updatedAt: timeOrNow(patch.updatedAt) };
  return { ...identities, [id]: entry };
}
