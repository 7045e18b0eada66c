import { isCanonicalUserId } from '@/server/access';

export function validateOvUserId(id: unknown): string {
  const trimmed = String(id ?? '').trim();
  if (!trimmed) throw new Error('Orvanta user ID is required');
  if (!isCanonicalUserId(trimmed)) {
    throw new Error('A selected group member does not have a canonical Orvanta user ID');
  }
  return trimmed;
}

const isWritten = (id: unknown) => typeof id === 'string' && id.trim() !== '';

/** Removes duplicates and keeps the order. Throws for anything that isn't a user id. */
export function memberIds(ids: unknown, isCounted: (id: unknown) => boolean = isWritten): string[] {
  const counted = Array.isArray(ids) ? ids.filter(isCounted) : [];
  return [...new Set(counted)].map(validateOvUserId);
}
