/*
 * Connects the full-screen rich editor to the chat: it feeds the editor from the store, writes
 * changes back as they are typed and handles closing and sending. Both of these receive the
 * editor's own snapshot, so they don't depend on the last change having reached the store.
 */
import { type RefObject, useCallback, useState } from 'react';
import { Keyboard } from 'react-native';

import type { RichComposerHandle, RichEditorSnapshot } from '@/areas/richText/editor/editorBridge';
import { OrvantaExpandedRichEditor } from '@/areas/richText/screens/expanded/OrvantaExpandedRichEditor';
import { clearFirstUnread, handleTextChange, pictureKeysOf, sendText } from '../..';
import { showInComposer } from '../../composer/composer';
import { useChat, useChatScreen } from '../chatContext';
import type { AddPicture } from './useAddPicture';

interface ExpandedEditorProps {
  editor: RefObject<RichComposerHandle | null>;
  visible: boolean;
  pictures: AddPicture;
  sendDisabled: boolean;
  onClose: () => void;
}

/** The full-screen editor over the chat's composer: both hold the same document. */
export function ExpandedEditor({
  editor,
  visible,
  pictures,
  sendDisabled,
  onClose,
}: ExpandedEditorProps) {
  const { chat, scrollToLatest } = useChatScreen();
  const document = useChat((state) => state.document);
  const plainText = useChat((state) => state.plainText);
  const draftSaved = useChat((state) => state.draftSaved);
  const sending = useChat((state) => state.sending);
  // Kept stable for the chat; it looks the keys up when called, not when rendered.
  const pictureKeys = useCallback(() => pictureKeysOf(chat), [chat]);
  // Becomes true at the first opening and stays so. Until then nothing is mounted; afterwards the
  // editor stays mounted and just changes its visibility.
  const [wasOpened, setOpened] = useState(visible);
  // Set during rendering, which makes React render again at once instead of first showing an empty
  // frame.
  if (visible && !wasOpened) setOpened(true);
  if (!wasOpened) return null;

  const close = () => {
    Keyboard.dismiss();
    onClose();
  };
  return (
    <OrvantaExpandedRichEditor
      editor={editor}
      visible={visible}
      document={document}
      plainText={plainText}
      draftSaved={draftSaved}
      sending={sending}
      uploading={pictures.uploading}
      sendDisabled={sendDisabled}
      pictureKeys={pictureKeys}
      onDocumentChange={(changed, text) => handleTextChange(chat, text, changed)}
      onClose={(snapshot: RichEditorSnapshot) => {
        // The snapshot goes to the composer before closing, so that the inline field continues
        // with the same content.
        showInComposer(chat, snapshot);
        close();
      }}
      onSend={async (snapshot) => {
        clearFirstUnread(chat);
        // If sending reports failure, the editor stays open with its content and the list doesn't
        // scroll.
        if (!(await sendText(chat, snapshot))) return;
        close();
        scrollToLatest();
      }}
      onInsertImage={() => void pictures.pick()}
      onClipboardImage={(dataUri, mimeType) => void pictures.paste(dataUri, mimeType)}
    />
  );
}
