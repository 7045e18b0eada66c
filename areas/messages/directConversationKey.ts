import { isCanonicalUserId } from '@/server/access';

/** Names a direct conversation everywhere: the ids of its two people in ascending order. */
export type DirectConversationKey = `${string}_${string}`;

export const convId = (one: string, other: string): DirectConversationKey =>
  one < other ? `${one}_${other}` : `${other}_${one}`;

/** The two people of a direct conversation in the order of its key, or null for another text. */
export function directPairOf(reference: string): [string, string] | null {
  const [one, other, ...rest] = reference.split('_').filter(isCanonicalUserId);
  if (!one || !other || rest.length || one === other) return null;
  return one < other ? [one, other] : [other, one];
}
