/*
 * Keeps one default card id for each owner and checks ids in both directions: a malformed owner
 * reads as having no default, while saving throws.
 */
import { BCG_ID_PATTERN } from '@/contract/cards/document';
import { defaultCardKey } from '../storedKeys';

/** The card that the person shares first, unless it is no longer published. */
export async function loadBcgDefaultCard(
  owner: string,
  publishedIds: string[],
): Promise<string | null> {
  if (!BCG_ID_PATTERN.test(owner)) return null;
  const stored = await defaultCardKey.of(owner).get();
  // An unpublished id gives null, but its entry stays and counts again if the card returns.
  return publishedIds.find((id) => id === stored) ?? null;
}

export async function saveBcgDefaultCard(owner: string, cardId: string): Promise<void> {
  if (![owner, cardId].every((id) => BCG_ID_PATTERN.test(id))) {
    throw new Error('A signed-in owner and valid card are required.');
  }
  await defaultCardKey.of(owner).set(cardId);
}
