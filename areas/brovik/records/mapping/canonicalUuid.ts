import { isCanonicalUserId } from '@/server/access';

/** The id of a business or person without blanks around it. Anything else is an error. */
export function requireCanonicalUuid(id: string, field: string): string {
  const trimmed = id.trim();
  if (!isCanonicalUserId(trimmed)) throw new Error(`${field} must be a canonical Orvanta UUID.`);
  return trimmed;
}
