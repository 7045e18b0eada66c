import { singleFlight } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import { hasOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import type { ChatRef } from '../chat.types';
import { loadAllMessages } from '../messages/saveMessages';
import type { LocalChatMessage } from '../messages/shownMessages';
import { deliverMessage } from './deliver';

const passEvery = 6000;

type Waiting = Pick<ChatRef, 'conversationId' | 'isGroup' | 'contactUid'>;

/** Conversations with messages that may not have reached the server: only these are looked at. */
const waitingChats = ownedList<Waiting>('orvanta:chat:unsent:v1:', (stored) =>
  stored.map((value) => {
    const { conversationId, isGroup, contactUid } = fieldsOf(value);
    return {
      conversationId: String(conversationId),
      isGroup: isGroup === true,
      contactUid: String(contactUid ?? ''),
    };
  }),
);

/** Counts the messages noted for each conversation, so that none is forgotten during a pass. */
const notes = new Map<string, number>();

/** Remembers, before a message goes out, that it has to. */
export async function noteUnsent({ me, conversationId, isGroup, contactUid }: ChatRef) {
  notes.set(conversationId, (notes.get(conversationId) ?? 0) + 1);
  await waitingChats.change(me, (chats) => [
    ...chats.filter((chat) => chat.conversationId !== conversationId),
    { conversationId, isGroup, contactUid },
  ]);
}

const isUnsent = ({ type = '', status, encryptedPreview }: LocalChatMessage): boolean => {
  if (status === 'queued') return true;
  // Texts that a closed app was sending are as unsent as those that waited for the network.
  if (status === 'sending') return type === 'rich_text' || type === 'text';
  // The server has it, but its answer got lost, and with it the push.
  return status === 'sent' && Boolean(encryptedPreview);
};

export const findUnsent = (me: string, messages: readonly LocalChatMessage[]): LocalChatMessage[] =>
  messages.filter((message) => message.senderOvUserId === me && isUnsent(message));

/** Sends what waits in one conversation, the oldest first. True when nothing is left. */
async function flushQueuedMessages(chat: ChatRef): Promise<boolean> {
  const tried = new Set<string>();
  for (;;) {
    // The person may be sending, too: what has gone out meanwhile must not go again.
    const unsent = findUnsent(chat.me, await loadAllMessages(chat));
    const next = unsent.find(({ id }) => !tried.has(id));
    if (!next || !(await deliverMessage(chat, next))) return !unsent.length;
    tried.add(next.id);
  }
}

/** One pass over all conversations. One that has to wait holds up no other. */
async function sendWaiting(me: string): Promise<void> {
  for (const waiting of await waitingChats.load(me)) {
    const { conversationId } = waiting;
    const noted = notes.get(conversationId);
    const isDone = await flushQueuedMessages({ me, ...waiting });
    if (!isDone || notes.get(conversationId) !== noted) continue;
    await waitingChats.change(me, (chats) =>
      chats.filter((one) => one.conversationId !== conversationId),
    );
  }
}

/** Sends what waits, for as long as it runs: now, when access returns, and regularly. */
export function startOutbox(me: string): () => void {
  const pass = singleFlight(() => sendWaiting(me));
  const run = () => {
    if (!hasOnlineAccess()) return;
    pass().catch((error) => console.warn('[ChatView] outbox pass failed', error));
  };
  let wasOnline = hasOnlineAccess();
  const stopWatching = useAppStore.subscribe(() => {
    const isOnline = hasOnlineAccess();
    if (isOnline && !wasOnline) run();
    wasOnline = isOnline;
  });
  const timer = setInterval(run, passEvery);
  run();
  return () => {
    clearInterval(timer);
    stopWatching();
  };
}
