/*
 * Decides whether the composer may send, and shows an alert with the reason if not. Local
 * conditions come first, and the server is asked again only if an earlier refusal is stored and
 * the app is online.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { hasOnlineAccess } from '@/server/access';
import type { ChatSession } from '../chat.types';
import { mayParticipate, participationLockText } from '../status';
import { alertRefusal, findRefusal } from './refusals';

/** Whether something can be sent here. Tells the person why not. */
export async function mayWrite(chat: ChatSession): Promise<boolean> {
  if (!isReady(chat)) return false;
  // Offline, messages are queued without asking.
  const isRefused = chat.store.getState().messageRefusal !== '' && hasOnlineAccess();
  return !isRefused || ensureDirectMessageAllowed(chat);
}

/**
 * Stops at the first obstacle, so one alert appears at most. Membership comes before identity and
 * key.
 */
function isReady(chat: ChatSession): boolean {
  const state = chat.store.getState();
  const refuse = (title: string, text: string) => {
    brovikAlertAlert(title, text);
    return false;
  };
  if (!mayParticipate(chat, state)) {
    const text = participationLockText(chat, state);
    return refuse('Group unavailable', text || 'You are no longer a participant in this group.');
  }
  // A group needs no contact, a direct chat does.
  if (!chat.me || !(chat.isGroup || chat.contactUid)) {
    return refuse(
      'Chat unavailable',
      'Orvanta is restoring the canonical chat identity. Reopen this chat and try again.',
    );
  }
  // Direct chats pass without a ready key; only groups are held back here.
  if (chat.isGroup && !state.chatKeyReady) {
    return refuse(
      'Secure chat unavailable',
      state.keyError
        ? `Encryption setup failed: ${state.keyError}`
        : 'Secure chat is still preparing. Please try again in a moment.',
    );
  }
  return true;
}

/** The server refused when the chat opened, but that may have changed. */
async function ensureDirectMessageAllowed(chat: ChatSession): Promise<boolean> {
  const { store } = chat;
  store.setState({ sending: true });
  const messageRefusal = await findRefusal(chat);
  // An empty answer clears the stored refusal, so the next message passes without asking.
  store.setState({ sending: false, messageRefusal });
  if (messageRefusal) alertRefusal(messageRefusal);
  return !messageRefusal;
}
