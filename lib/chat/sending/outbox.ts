import { useAppStore } from '@/store/appStore';
import { singleFlight } from '../../async';
import { fieldsOf } from '../../messages/fields';
import { loadLocalMessages } from '../../messages/localMessages';
import { ownedList } from '../../phoneStorage/ownedList';
import { hasOnlineAccess } from '../../session/access';
import type { ChatPlace } from '../chat.types';
import type { KeptMessage } from '../messages/shownMessages';
import { deliverMessage } from './deliver';

const passEvery = 6000;

type Waiting = Pick<ChatPlace, 'conversationId' | 'isGroup' | 'contactUid'>;

/** Conversations with messages that may not have reached the services: only these are looked at. */
const waitingPlaces = ownedList<Waiting>('orvanta:chat:unsent:v1:', (stored) =>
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
export async function noteUnsent({ me, conversationId, isGroup, contactUid }: ChatPlace) {
  notes.set(conversationId, (notes.get(conversationId) ?? 0) + 1);
  await waitingPlaces.change(me, (places) => [
    ...places.filter((place) => place.conversationId !== conversationId),
    { conversationId, isGroup, contactUid },
  ]);
}

/** Texts that a closed app was sending are as unsent as those that waited for the network. */
export const findUnsent = (me: string, messages: readonly KeptMessage[]): KeptMessage[] =>
  messages.filter(({ type = '', status, senderOvUserId }) => {
    const isText = type === 'rich_text' || type === 'text';
    return senderOvUserId === me && (status === 'queued' || (status === 'sending' && isText));
  });

/** One pass: everything that waits, the oldest of each conversation first. */
async function sendWaiting(me: string): Promise<void> {
  for (const waiting of await waitingPlaces.load(me)) {
    const place = { me, ...waiting };
    const { conversationId } = place;
    const noted = notes.get(conversationId);
    const unsent = findUnsent(me, await loadLocalMessages(me, conversationId));
    for (const message of unsent) {
      // The network is gone again: the others need not try.
      if (!(await deliverMessage(place, message))) return;
    }
    if (unsent.length || notes.get(conversationId) !== noted) continue;
    await waitingPlaces.change(me, (places) =>
      places.filter((one) => one.conversationId !== conversationId),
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
