import { reducePicture } from '@/platform/media/reducePicture';
import type { OrvantaRichDocument, OrvantaRichNode } from '../document/records';
import type { MediaKey } from '../pictures/mediaFile';
import { openRichPicture } from '../pictures/openPicture';
import type { RichComposerHandle } from './editorBridge';

/** In pixels. Each key press carries the whole document to the app, its pictures included. */
export const previewSize = 480;

const picturesOf = (node: OrvantaRichNode | OrvantaRichDocument): OrvantaRichNode[] =>
  node.type === 'inline_image' ? [node] : (node.content ?? []).flatMap(picturesOf);

/** Lets the editor show the pictures of a document that it only knows by their address. */
export async function showPictures(
  document: OrvantaRichDocument,
  keysOf: () => Promise<MediaKey[]>,
  command: RichComposerHandle['command'],
): Promise<void> {
  for (const { attrs } of picturesOf(document)) {
    if (!attrs?.src || /^data:/i.test(attrs.src)) continue;
    const { src, mediaUrl = '', mediaId = null, storagePath = null } = attrs;
    const { mimeType = '', encrypted = false } = attrs;
    const picture = { src, mediaUrl, mediaId, storagePath, mimeType, encrypted };
    try {
      const { address } = await reducePicture(await openRichPicture(picture, keysOf), previewSize);
      command('showPicture', { mediaUrl, src: address });
    } catch (error) {
      // Its place stays grey; it is sent all the same.
      console.warn('[OrvantaRTF] a picture of the draft can not be shown', error);
    }
  }
}
