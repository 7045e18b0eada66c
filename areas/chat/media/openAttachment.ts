/*
 * Makes a local copy of a message's file and hands it to the platform's opener. One `try` spans
 * both steps, and `reason` records how far they got, which decides the text of the alert.
 */
import type { ChatMessage } from '@/areas/messages/records';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { fileHandOver } from '@/platform/media/fileHandOver';
import { reasonOf } from '@/server/requestErrors';
import { getAttachmentDescriptor } from './attachment';
import { prepareMediaUri } from './mediaSource';

const noViewer =
  'Orvanta downloaded the attachment but no compatible document viewer is available for this file type.';

/** Downloads a message's file and opens it in another app. */
export async function openAttachment(message: ChatMessage): Promise<void> {
  let reason = '';
  try {
    const address = await prepareMediaUri(message, { requireLocalFile: true });
    // The local file exists from here on, so a later error is put down to the missing viewer.
    // Before this line `reason` is empty and the alert takes its text from the error.
    reason = noViewer;
    const { name, mime } = getAttachmentDescriptor(message);
    await fileHandOver.open({ address, name, mimeType: mime });
  } catch (error) {
    console.warn('[ChatView] attachment open failed', error);
    brovikAlertAlert('Unable to open document', reason || reasonOf(error));
  }
}
