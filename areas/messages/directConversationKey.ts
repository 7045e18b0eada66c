import { isUuid } from '@/base/fields';
import { isCanonicalUserId } from '@/server/access';

/** The reference of a direct conversation: both people's ids in ascending order. */
export type DirectConversationKey = `${string}_${string}`;

export const convId = (one: string, other: string): DirectConversationKey =>
  one < other ? `${one}_${other}` : `${other}_${one}`;

/** Both people's ids in the order of the key, or null for any other reference. */
export function directPairOf(reference: string): [string, string] | null {
  const [one, other, ...rest] = reference.split('_').filter(isCanonicalUserId);
  if (!one || !other || rest.length || one === other) return null;
  return one < other ? [one, other] : [other, one];
}

/** A group is referred to by its id, a direct conversation by its key. */
export const isGroupReference = (reference: string): boolean => isUuid(reference);
