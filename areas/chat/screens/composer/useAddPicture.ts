import type { RichComposerHandle } from '@/areas/richText/editor/editorBridge';
import { pickImage } from '@/platform/media/imageLibrary';
import { useTask } from '@/store/useTask';
import { insertClipboardImage, insertEncryptedInlineImage } from '../../composer/inlinePicture';
import { useChatScreen } from '../chatContext';

export type AddPicture = ReturnType<typeof useAddPicture>;

/** Puts pictures into whichever editor is open, one after another. Nothing is sent meanwhile. */
export function useAddPicture() {
  const { chat } = useChatScreen();
  const adding = useTask('Orvanta could not encrypt and upload this picture.');

  const add = (
    title: string,
    insert: (editor: RichComposerHandle) => Promise<void>,
    editor: RichComposerHandle | null,
  ) =>
    adding.run(
      async () => {
        if (!editor) throw new Error('RTF editor is not ready to accept the image.');
        await insert(editor);
      },
      { alertTitle: title },
    );

  return {
    uploading: adding.isBusy,
    async pick(editor: RichComposerHandle | null) {
      const picture = adding.isBusy ? null : await pickImage(0.8);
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
