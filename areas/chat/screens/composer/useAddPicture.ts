import { useState } from 'react';

import type { RichComposerHandle } from '@/areas/richText/editor/editorBridge';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { pickImage } from '@/platform/media/imageLibrary';
import { reasonOf } from '@/server/requestErrors';
import { insertClipboardImage, insertEncryptedInlineImage } from '../../composer/inlinePicture';
import { useChatScreen } from '../chatContext';

export type AddPicture = ReturnType<typeof useAddPicture>;

/** Puts pictures into whichever editor is open, one after another. Nothing is sent meanwhile. */
export function useAddPicture() {
  const { chat } = useChatScreen();
  const [uploading, setUploading] = useState(false);

  async function add(
    title: string,
    insert: (editor: RichComposerHandle) => Promise<void>,
    editor: RichComposerHandle | null,
  ) {
    if (uploading) return;
    setUploading(true);
    try {
      if (!editor) throw new Error('RTF editor is not ready to accept the image.');
      await insert(editor);
    } catch (error) {
      const reason = reasonOf(error) || 'Orvanta could not encrypt and upload this picture.';
      brovikAlertAlert(title, reason);
    } finally {
      setUploading(false);
    }
  }

  return {
    uploading,
    async pick(editor: RichComposerHandle | null) {
      const picture = uploading ? null : await pickImage(0.8);
      if (!picture) return;
      await add(
        'Inline picture failed',
        (open) => insertEncryptedInlineImage(chat, picture, open),
        editor,
      );
    },
    paste: (dataUri: string, mimeType: string, editor: RichComposerHandle | null) =>
      add('Paste image', (open) => insertClipboardImage(chat, dataUri, mimeType, open), editor),
  };
}
