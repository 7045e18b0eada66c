/*
 * Finds the text that a chat notification may show. The push is turned into a chat description,
 * its encrypted preview is decrypted for that chat, and sealedPreview takes the place of a text
 * that can't be had. openPreview lets decryption errors through, whereas
 * resolveEncryptedNotificationPreview catches them.
 */
import { decryptPushPreview } from '@/areas/chat/keys/pushPreview';
import { sealedPreview } from '@/areas/messages/secrecy';
import { fieldsOf } from '@/base/fields';
import { pushText } from '@/server/pushFields';
import { chatRefOf } from './quickActions/chatKey';
import type { NotifiedChat } from './quickActions/notifiedChat.types';

const maxPreviewLength = 240;

/** Decrypts a preview; "" if this phone can't. */
export async function openPreview(chat: NotifiedChat, encryptedPreview: string): Promise<string> {
  const { me, isGroup, keyVersion } = chat;
  const text = await decryptPushPreview(me, {
    conversationId: chatRefOf(chat).conversationId,
    encryptedPreview,
    keyVersion,
  });
  // The oldest encryption of direct chats returns errors as texts in square brackets.
  const isMarker = !isGroup && keyVersion < 2 && text.startsWith('[');
  // A direct chat with key version 1 turns "[failed]" into "", but a group or version 2 keeps it,
  // as somebody may have typed it.
  return isMarker ? '' : text.slice(0, maxPreviewLength);
}

/** The text of a chat message's notification. Never fails. */
export async function resolveEncryptedNotificationPreview(payload: unknown): Promise<string> {
  const push = fieldsOf(payload);
  const cipherText = pushText(push, 'encryptedPreview');
  if (!cipherText) return pushText(push, 'clearPreview') || sealedPreview;
  // A key version that is missing, zero or not a number counts as 1.
  const chat: NotifiedChat = {
    me: pushText(push, 'receiver'),
    peer: pushText(push, 'sender'),
    reference: pushText(push, 'conversationToRead'),
    isGroup: pushText(push, 'group') !== '',
    keyVersion: Number(pushText(push, 'keyVersion')) || 1,
  };
  // A group is found by its reference alone; a direct chat also needs the receiver.
  if (!chat.peer || !chat.reference || (!chat.isGroup && !chat.me)) return sealedPreview;
  try {
    const text = await openPreview(chat, cipherText);
    const { keyVersion, isGroup } = chat;
    const isOpened = text !== '';
    console.info('[Notifications] encrypted preview decrypt', { keyVersion, isGroup, isOpened });
    return text || sealedPreview;
  } catch (error) {
    console.warn('[Notifications] encrypted preview decrypt failed:', error);
    return sealedPreview;
  }
}
