import type { IdentityPatch, ProfileIdentityEntry, SessionUser } from './appStore.types';

type Identities = Record<string, ProfileIdentityEntry>;

/** The first value that says something, as text. */
const firstText = (...values: unknown[]): string => String(values.find(Boolean) ?? '');

const timeOf = (value: unknown): number => Number(value) || Date.now();

/** The account as it is stored, with its referral fields under one name. */
export function withReferral(user: SessionUser): SessionUser {
  return {
    ...user,
    referralCode: firstText(user.referralCode, user.referral_code),
    referredBy: firstText(user.referredBy, user.referred_by),
  };
}

/** Keeps the own entry in step with the account; `old` fills what the account leaves empty. */
export function withOwnIdentity(
  identities: Identities,
  user: SessionUser,
  { keepOld }: { keepOld: boolean },
): Identities {
  const id = firstText(user.ovUserId, user.uid).trim();
  if (!id) return identities;
  const old = identities[id];
  const kept = keepOld ? old : undefined;
  const entry = {
    ...old,
    ovUserId: id,
    name: firstText(user.name, kept?.name),
    avatar: firstText(user.avatar, user.photo_url, kept?.avatar),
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
    const id = firstText(item.ovUserId, item.uid, item.id).trim();
    if (!id) continue;
    const old = merged[id];
    merged[id] = {
      ...old,
      ovUserId: id,
      name: firstText(item.name, item.display_name, old?.name),
      avatar: firstText(item.avatar, item.photo_url, old?.avatar),
      updatedAt: timeOf(item.updatedAt),
    };
  }
  return merged;
}

export function withIdentity(identities: Identities, id: string, patch: IdentityPatch): Identities {
  const old = identities[id] ?? { name: '', avatar: '' };
  const entry = { ...old, ...patch, ovUserId: id, updatedAt: timeOf(patch.updatedAt) };
  return { ...identities, [id]: entry };
}
