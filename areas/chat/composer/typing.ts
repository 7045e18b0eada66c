import { setGroupTyping } from '@/areas/groups/groupService';
import { setTypingState, type TypingState } from '@/areas/messages/repositories/typingRepository';
import { hasOnlineAccess } from '@/server/access';
import type { ChatSession } from '../chat.types';
import { mayParticipate } from '../status';

const announceInterval = 2500;
const idleDelay = 3000;

interface OwnTyping {
  announcedAt: number;
  idleTimer: ReturnType<typeof setTimeout>;
}

/** Chats whose other members currently see this person typing. */
const typingIn = new Map<ChatSession, OwnTyping>();

/** Publishes the person's activity: a time while typing, 0 when it ends. Never fails. */
export function publishTypingActivity(
  chat: ChatSession,
  value: number | { type: 'recording' | 'uploading'; at: number },
): void {
  // Whoever starts to record has stopped typing, which must not be told after it.
  if (typeof value !== 'number') forgetTyping(chat);
  if (!hasOnlineAccess() || !mayParticipate(chat, chat.store.getState())) return;
  const time = typeof value === 'number' ? value : value.at;
  const publishing = chat.isGroup
    ? setGroupTyping(chat.conversationId, time)
    : setTypingState(chat.conversationId, chat.me, value satisfies TypingState);
  // Not worth an error: the others just don't see the dots.
  publishing.catch(() => {});
}

/** Call it after each change of the text. */
export function announceTyping(chat: ChatSession): void {
  const now = Date.now();
  const before = typingIn.get(chat);
  clearTimeout(before?.idleTimer);
  const isDue = !before || now - before.announcedAt > announceInterval;
  if (isDue) publishTypingActivity(chat, now);
  typingIn.set(chat, {
    announcedAt: isDue ? now : before.announcedAt,
    idleTimer: setTimeout(() => clearTyping(chat), idleDelay),
  });
}

export function clearTyping(chat: ChatSession): void {
  if (forgetTyping(chat)) publishTypingActivity(chat, 0);
}

/** After a sent message: in a direct chat its arrival ends the typing, so nothing need be said. */
export function endTypingWithMessage(chat: ChatSession): void {
  if (chat.isGroup) clearTyping(chat);
  else forgetTyping(chat);
}

function forgetTyping(chat: ChatSession): boolean {
  clearTimeout(typingIn.get(chat)?.idleTimer);
  return typingIn.delete(chat);
}
