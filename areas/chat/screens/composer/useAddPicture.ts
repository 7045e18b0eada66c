/*
 * Takes a picture from the library or the clipboard, has it uploaded and places it in the message.
 * Both ways share one queue and one busy state, and both pass `insert` on as the callback that
 * does the placing.
 */
import { useState } from 'react';

import type { OrvantaRichDocument, RichImageAttributes } from '@/areas/richText/document/records';
import type { RichComposerHandle } from '@/areas/richText/editor/editorBridge';
import { keyedQueue } from '@/base/async';
import { pickImage } from '@/platform/media/imageLibrary';
import { useTask } from '@/store/useTask';
import { addToComposer } from '../../composer/composer';
import { addToDraft } from '../../composer/draft';
import { insertClipboardImage, insertEncryptedInlineImage } from '../../composer/inlinePicture';
import { useChatScreen } from '../chatContext';

export type AddPicture = ReturnType<typeof useAddPicture>;

/**
 * Wraps the picture in a paragraph, as it is an inline node and can't stand directly in the
 * document.
 */
const documentOfPicture = (attrs: RichImageAttributes): OrvantaRichDocument => ({
  type: 'doc',
  content: [{ type: 'paragraph', content: [{ type: 'inline_image', attrs }] }],
});

/**
 * Puts pictures into what is written, one after another. Nothing is sent meanwhile. The upload takes a
 * while: `openEditor` finds the editor that is open when it is done, if there is one.
 */
export function useAddPicture(openEditor: () => RichComposerHandle | null) {
  const { chat } = useChatScreen();
  const adding = useTask('Orvanta could not encrypt and upload this picture.');
  // `keyedQueue` is passed, not called: React runs it once, and the same queue then serves all
  // renders.
  const [enqueue] = useState(keyedQueue);

  // Looks for the editor only now, after the upload, as it may have opened or closed since.
  // Without one the picture is added to the open composer, or to the chat's draft if the chat was
  // left.
  async function insert(picture: RichImageAttributes) {
    const editor = openEditor();
    if (editor) return editor.insertImage(picture);
    const added = { plainText: '', document: documentOfPicture(picture) };
    if (chat.isOpen()) addToComposer(chat, added);
    else await addToDraft(chat, added);
  }

  // One key for all tasks puts them in a single line, so pictures keep their order.
  const add = (alertTitle: string, task: () => Promise<void>) =>
    enqueue('', () => adding.run(task, { alertTitle }));

  return {
    uploading: adding.isBusy,
    async pick() {
      // A second pick is dropped while a picture is being added, whereas a paste waits its turn in
      // the queue.
      if (adding.isBusy) return;
      await add('Inline picture failed', async () => {
        const picture = await pickImage(0.8);
        if (picture) await insertEncryptedInlineImage(chat, picture, insert);
      });
    },
    paste: (dataUri: string, mimeType: string) =>
      add('Paste image', () => insertClipboardImage(chat, dataUri, mimeType, insert)),
  };
}
