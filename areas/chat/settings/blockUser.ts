/*
 * Blocks or unblocks the contact of a direct chat, then reads both the block and the reason for
 * refusing messages back into the chat's store instead of assuming the outcome.
 */
import { blockForAWhile, unblockNow } from '@/areas/people/relationships/temporaryBlock';
import { maxBlockMinutes } from '@/contract/relationships';
import type { ChatSession } from '../chat.types';
import { blockedUntil, findRefusal } from '../sending/refusals';

export async function readDirectBlock(chat: ChatSession): Promise<void> {
  chat.store.setState({ directBlocked: (await blockedUntil(chat)) > 0 });
}

/** Toggles the same block as the contact's page. */
export async function handleBlockUser(chat: ChatSession): Promise<void> {
  const { me, contactUid, store } = chat;
  // The store's last reading decides the direction; the block isn't looked up anew before the
  // change.
  if (store.getState().directBlocked) await unblockNow(me, contactUid);
  else await blockForAWhile(me, contactUid, maxBlockMinutes);
  await readDirectBlock(chat);
  store.setState({ messageRefusal: await findRefusal(chat) });
}
