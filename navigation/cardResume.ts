/*
 * Keeps one stored record for each owner: the card being edited, its side and the time. Reading
 * passes the stored text through a tolerant parser and then checks owner, card id and age; text
 * that fails any of them gives null, the same as no record.
 */
import type { Fields } from '@/base/fields';
import { BCG_ID_PATTERN, type CardSide } from '@/contract/cards/document';
import { cardResumeKey } from './storedKeys';

const validity = 24 * 60 * 60 * 1000;

const isId = (id: unknown): id is string => typeof id === 'string' && BCG_ID_PATTERN.test(id);

function readIntent(owner: string, text: string | null): Fields {
  try {
    // Missing or empty text, and the JSON text `null`, end as an empty object, so that callers can
    // destructure the result.
    return (text && isId(owner) && JSON.parse(text)) || {};
  } catch {
    return {};
  }
}

/** The card that was being edited within the last day, or null. */
export function parseBcgResumeIntent(
  owner: string,
  text: string | null,
  now = Date.now(),
): string | null {
  const { owner: writtenFor, cardId, at } = readIntent(owner, text);
  if (writtenFor !== owner || !isId(cardId)) return null;
  // A time ahead of now is refused too, or a clock set back would keep the record valid for more
  // than a day. An age of exactly 86,400,000 ms still passes, one more doesn't.
  if (typeof at !== 'number' || !Number.isFinite(at) || at > now || now - at > validity)
    return null;
  return cardId;
}

export function parseBcgResumeSide(
  owner: string,
  cardId: string,
  text: string | null,
  now = Date.now(),
): CardSide | null {
  // A side counts only for the card it was saved with.
  if (!cardId || parseBcgResumeIntent(owner, text, now) !== cardId) return null;
  const { side } = readIntent(owner, text);
  return side === 'front' || side === 'back' ? side : null;
}

const readText = (owner: string) => (isId(owner) ? cardResumeKey.of(owner).get() : null);

/** Remembers the card that is being edited, so that a restart comes back to it. */
export async function setBcgResumeIntent(
  owner: string,
  cardId: string,
  side: CardSide = 'front',
): Promise<void> {
  if (!isId(owner) || !isId(cardId)) return;
  await cardResumeKey.of(owner).set(JSON.stringify({ owner, cardId, side, at: Date.now() }));
}

export const getBcgResumeIntent = async (owner: string) =>
  parseBcgResumeIntent(owner, await readText(owner));

export const getBcgResumeSide = async (owner: string, cardId: string) =>
  parseBcgResumeSide(owner, cardId, await readText(owner));

export async function clearBcgResumeIntent(owner: string): Promise<void> {
  if (isId(owner)) await cardResumeKey.of(owner).remove();
}
