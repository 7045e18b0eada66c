import { loadLocalBlockStates } from '@/areas/people/relationships/localBlocks';
import { blockForAWhile, unblockNow } from '@/areas/people/relationships/temporaryBlock';
import { maxBlockMinutes } from '@/contract/relationships';
import type { ChatSession } from '../chat.types';
import { findRefusal } from '../sending/refusals';

export async function readDirectBlock({ me, contactUid, store }: ChatSession): Promise<void> {
  const blocks = await loadLocalBlockStates(me).catch(() => []);
  const directBlocked = blocks.some(({ contactOvUserId }) => contactOvUserId === contactUid);
  store.setState({ directBlocked });
}

/** Toggles the same block as the contact's page. */
export async function handleBlockUser(chat: ChatSession): Promise<void> {
  const { me, contactUid, store } = chat;
  if (store.getState().directBlocked) await unblockNow(me, contactUid);
  else await blockForAWhile(me, contactUid, maxBlockMinutes);
  await readDirectBlock(chat);
  store.setState({ messageRefusal: await findRefusal(contactUid) });
}
