/*
 * Joins the formatted text editor to the chat's store. The document and its key come from the
 * store, and each change goes back through `handleTextChange` as plain text together with the
 * document. The toolbar acts on the editor through the shared `editor` ref, while the editor
 * reports its selection into local state for the toolbar to show. Pictures take another way:
 * picked or pasted, they go through `pictures`.
 */
import { type RefObject, useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { copySelection, pasteText } from '@/areas/richText/editor/clipboard';
import type { RichComposerHandle } from '@/areas/richText/editor/editorBridge';
import type { RichEditorSelectionState } from '@/areas/richText/editor/messages';
import { OrvantaRichDocumentComposer } from '@/areas/richText/screens/editor/OrvantaRichDocumentComposer';
import { OrvantaRichToolbar } from '@/areas/richText/screens/toolbar/OrvantaRichToolbar';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { reasonOf } from '@/server/requestErrors';
import { handleTextChange, pictureKeysOf } from '../..';
import { useChat, useChatScreen } from '../chatContext';
import type { AddPicture } from './useAddPicture';

interface RichFieldProps {
  /**
   * Owned by the parent. It is null while no editor is mounted, which is why the calls here use
   * `?.`.
   */
  editor: RefObject<RichComposerHandle | null>;
  placeholder: string;
  /** Until then the plain field stays in its place. */
  isReady: boolean;
  /**
   * Its `uploading` flag also reaches the toolbar.
   */
  pictures: AddPicture;
  onExpand: () => void;
  onReady: () => void;
  onFailure: (reason: string) => void;
}

/** The editor for formatted text in the composer's place, with its tools above. */
export function RichField({
  editor,
  placeholder,
  isReady,
  pictures,
  onExpand,
  onReady,
  onFailure,
}: RichFieldProps) {
  const { chat } = useChatScreen();
  const document = useChat((state) => state.document);
  const composerKey = useChat((state) => state.composerKey);
  // Decides on the toolbar only. Turning it off leaves the editor mounted with its document.
  const richMode = useChat((state) => state.richMode);
  const [selection, setSelection] = useState<RichEditorSelectionState>({});
  // Kept the same between renders, so the editor gets a new function only when the chat changes.
  const pictureKeys = useCallback(() => pictureKeysOf(chat), [chat]);

  // Without an editor the whole chain stops at `?.`, `catch` included, and nothing happens. A
  // failed insertion ends in an alert, so the `void` at the call leaves no unhandled rejection.
  const insertTable = () =>
    editor.current
      ?.insertTable({ rows: 2, cols: 2, withHeaderRow: true })
      .catch((error) => brovikAlertAlert('Table insertion failed', reasonOf(error)));

  return (
    <View style={!isReady && styles.unseen}>
      {richMode && isReady && (
        <OrvantaRichToolbar
          command={(name, payload) => editor.current?.command(name, payload)}
          selection={selection}
          uploading={pictures.uploading}
          onExpand={onExpand}
          onDisableRtf={() => chat.store.setState({ richMode: false })}
          onInsertImage={() => void pictures.pick()}
          onInsertTable={() => void insertTable()}
          onCopySelection={(cut) => void copySelection(editor.current, cut)}
          onPasteSelection={() => void pasteText(editor.current)}
        />
      )}
      <OrvantaRichDocumentComposer
        ref={editor}
        document={document}
        documentKey={composerKey}
        placeholder={placeholder}
        pictureKeys={pictureKeys}
        onDocumentChange={(changed, plainText) => handleTextChange(chat, plainText, changed)}
        onSelectionChange={setSelection}
        onClipboardImage={(dataUri, mimeType) => void pictures.paste(dataUri, mimeType)}
        onReady={onReady}
        onFailure={onFailure}
      />
    </View>
  );
}

/**
 * Absolute placement takes the loading editor out of the layout, so the plain field doesn't move,
 * and touches pass through it.
 */
const styles = StyleSheet.create({
  // It has to be laid out to load.
  unseen: { position: 'absolute', left: 0, right: 0, opacity: 0, pointerEvents: 'none' },
});
