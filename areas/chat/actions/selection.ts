/*
 * Keeps track of the selected messages of a chat and acts on them together. The ids are held in
 * the chat's store, and the bulk actions are built by `withSelection`, which turns the ids into
 * messages, ends the selection and then runs the action on the list.
 */
import type { ChatMessage } from '@/areas/messages/records';
import { copyText } from '@/platform/touch/clipboard';
import type { ChatSession } from '../chat.types';
import { saveMessages } from '../messages/collections';
import { forwardMessages } from './forward';
import { handleDelete, handleDeleteForMe, handleStarMessage, wordsOf } from './messageActions';

export function selectMessage({ store }: ChatSession, { id }: ChatMessage): void {
  const { selectedMessageIds } = store.getState();
  if (selectedMessageIds.includes(id)) return;
  // A new array, as the one in the store is never changed in place.
  store.setState({ selectedMessageIds: [...selectedMessageIds, id] });
}

export function toggleSelected({ store }: ChatSession, { id }: ChatMessage): void {
  const { selectedMessageIds } = store.getState();
  const others = selectedMessageIds.filter((one) => one !== id);
  // Taking the id out shortens the list only if it was selected.
  const wasSelected = others.length < selectedMessageIds.length;
  store.setState({ selectedMessageIds: wasSelected ? others : [...others, id] });
}

export const clearSelection = ({ store }: ChatSession): void =>
  store.setState({ selectedMessageIds: [] });

/** In the order of the chat. A search also finds messages that aren't loaded. */
export function selectedMessages({ store, shown }: ChatSession): ChatMessage[] {
  const selected = new Set(store.getState().selectedMessageIds);
  // No lower limit of time, so the search runs over all that the chat shows.
  return shown.since(-Infinity).filter(({ id }) => selected.has(id));
}

/** Acts on the selected messages, and ends the selection whatever comes of it. */
const withSelection =
  (act: (chat: ChatSession, messages: ChatMessage[]) => unknown) =>
  async (chat: ChatSession): Promise<void> => {
    // Read before the selection is cleared, as there would be nothing left to act on afterwards.
    const messages = selectedMessages(chat);
    clearSelection(chat);
    if (messages.length) await act(chat, messages);
  };

async function forEach(
  chat: ChatSession,
  messages: ChatMessage[],
  act: (chat: ChatSession, message: ChatMessage) => Promise<void>,
): Promise<void> {
  // One after another, so the first failure ends the loop and the messages after it are left
  // alone.
  for (const message of messages) await act(chat, message);
}

export const handleBulkForward = withSelection(forwardMessages);
export const handleBulkSave = withSelection(saveMessages);
export const handleBulkStar = withSelection((chat, messages) =>
  forEach(chat, messages, handleStarMessage),
);

export const handleBulkCopy = withSelection((_chat, messages) => {
  // Messages without words are dropped first, so they leave no gaps between the others.
  const text = messages.map(wordsOf).filter(Boolean).join('\n\n');
  return text.trim() && copyText(text);
});

/** Own messages go for everyone, those of others from this phone. */
export const handleBulkDelete = withSelection((chat, messages) =>
  forEach(chat, messages, (_chat, message) =>
    message.sender === chat.me ? handleDelete(chat, message) : handleDeleteForMe(chat, message),
  ),
);
