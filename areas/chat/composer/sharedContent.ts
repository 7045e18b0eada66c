/*
 * Turns what was shared to the app into something the open chat can send. Text alone goes into the
 * composer; with a file, the text becomes its caption and the file waits as pending media. Images
 * are made lighter first, so they appear a little later than other files.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import type { SharedChatPayload } from '@/navigation/inbox';
import { lighten } from '@/platform/media/imageLibrary';
import { reasonOf } from '@/server/requestErrors';
import type { ChatSession, PendingMedia } from '../chat.types';
import { addToComposer } from './composer';

const mediaTypes = ['image', 'video', 'audio'] as const;

function nameOf(address: string): string {
  const name = address.split('?')[0]?.split('/').at(-1) ?? '';
  try {
    // Throws on a malformed escape such as "100%.png"; the name then stays as it is.
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

/** Adds shared text to the draft, or makes a shared file the pending attachment. */
export function applySharedPayload(chat: ChatSession, payload: Partial<SharedChatPayload>): void {
  const text = [payload.subject, payload.text]
    .map((part) => part?.trim())
    .filter(Boolean)
    .join('\n');
  // The single address comes before the list, and blank ones are passed over.
  const uri = [payload.uri, ...(payload.uris ?? [])].map((one) => one?.trim()).find(Boolean);
  if (!uri) {
    if (text) addToComposer(chat, text);
    return;
  }
  const mimeType = payload.mimeType || 'application/octet-stream';
  // "video/mp4" gives "video"; "application/pdf" fits none and gives "file".
  const mediaType: PendingMedia['mediaType'] =
    mediaTypes.find((type) => mimeType.startsWith(`${type}/`)) ?? 'file';
  const name = payload.name || nameOf(uri) || `Shared ${mediaType}`;
  const asset = { uri, mimeType, name };
  if (mediaType === 'image') void attachPhoto(chat, asset, text);
  else chat.store.setState({ pendingMedia: { asset, mediaType }, captionText: text });
}

async function attachPhoto(
  chat: ChatSession,
  { uri, mimeType, name }: PendingMedia['asset'],
  captionText: string,
): Promise<void> {
  try {
    const { mime, ...asset } = await lighten({ uri, mime: mimeType, name });
    // The chat may have been closed while the picture was made lighter.
    if (!chat.isOpen()) return;
    const pendingMedia: PendingMedia = { asset: { ...asset, mimeType: mime }, mediaType: 'image' };
    chat.store.setState({ pendingMedia, captionText });
  } catch (error) {
    brovikAlertAlert('Photo', reasonOf(error));
  }
}
