import type { LocalMessage } from '@/areas/messages/records';
import { markMessageMediaSaved } from '@/areas/messages/repositories/messagesRepository';
import { files } from '@/platform/storage/files';
import type { ChatSession } from '../chat.types';
import { showAndSave } from '../messages/showAndSave';
import { mediaTypeOf } from './attachment';
import { prepareMediaUri } from './mediaSource';

/**
 * Downloads what others have sent, the newest first, so that it also opens without a connection. Never fails.
 */
export async function keepReceivedMedia(
  chat: ChatSession,
  messages: readonly LocalMessage[],
): Promise<void> {
  if (!files.canDownload) return;
  for (const message of [...messages].reverse()) {
    const { id, conversationId, ts, deleted, localUri: kept } = message;
    if (!mediaTypeOf(message) || message.senderOvUserId === chat.me || deleted || kept) continue;
    try {
      const localUri = await prepareMediaUri(message, { requireLocalFile: true });
      // Nothing else of it: the message may have changed during the download.
      await showAndSave(chat, [{ id, conversationId, ts, localUri }]);
      await markMessageMediaSaved(message.supabaseId ?? '');
    } catch (error) {
      // It is still there to be opened from the server.
      console.warn('[ChatMedia] received file could not be kept', error);
    }
  }
}
