/*
 * Edits the caption of a file, as plain text or in the rich editor. Both the text and the document
 * live in the chat's store; the document's presence alone decides which editor is drawn. The
 * button switches by creating or dropping it, while the text stays in the store throughout.
 */
import { type RefObject, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { copySelection, pasteText } from '@/areas/richText/editor/clipboard';
import type { RichComposerHandle } from '@/areas/richText/editor/editorBridge';
import type { RichEditorSelectionState } from '@/areas/richText/editor/messages';
import { OrvantaRichDocumentComposer } from '@/areas/richText/screens/editor/OrvantaRichDocumentComposer';
import { OrvantaRichToolbar } from '@/areas/richText/screens/toolbar/OrvantaRichToolbar';
import { Button } from '@/ui/Button';
import { TextField } from '@/ui/TextField';
import { radii, useColors } from '@/ui/theme';
import { documentOfText } from '../../composer/composer';
import { useChat, useChatScreen } from '../chatContext';

/**
 * Shared by both editors, so switching does not change the hint.
 */
const placeholder = 'Add a caption...';

/** The words that go with a file: plain ones until somebody formats them. */
export function CaptionField({ editor }: { editor: RefObject<RichComposerHandle | null> }) {
  // The ref comes from the parent, which can thus reach the rich editor too. It may be null, as
  // that editor is absent in plain mode, hence the optional call in the toolbar.
  const colors = useColors();
  const { chat } = useChatScreen();
  const { store } = chat;
  const caption = useChat((state) => state.captionText);
  const document = useChat((state) => state.captionDocument);
  // Only the toolbar needs it, to show what applies at the cursor, so it stays out of the store.
  const [selection, setSelection] = useState<RichEditorSelectionState>({});
  // Switching to plain sets just the document to null: the words remain and their formatting is
  // lost. Switching back builds a new document from those words. The rich editor writes document
  // and text in a single update, so nobody reads a pair that does not match. The plain field
  // writes the text alone, since there is no document then.
  return (
    <View>
      <Button
        compact
        kind="link"
        icon="text"
        label={document ? 'Plain caption' : 'Format caption'}
        onPress={() =>
          store.setState({ captionDocument: document ? null : documentOfText(caption) })
        }
        style={styles.mode}
      />
      {document ? (
        <View style={[styles.editor, { backgroundColor: colors.raised }]}>
          <OrvantaRichToolbar
            command={(name, payload) => editor.current?.command(name, payload)}
            selection={selection}
            onCopySelection={(cut) => void copySelection(editor.current, cut)}
            onPasteSelection={() => void pasteText(editor.current)}
          />
          <OrvantaRichDocumentComposer
            ref={editor}
            document={document}
            placeholder={placeholder}
            maxHeight={112}
            onDocumentChange={(captionDocument, captionText) =>
              store.setState({ captionDocument, captionText })
            }
            onSelectionChange={setSelection}
          />
        </View>
      ) : (
        <TextField
          hidesLabel
          multiline
          label="Caption"
          placeholder={placeholder}
          autoCapitalize="sentences"
          value={caption}
          onChangeText={(captionText) => store.setState({ captionText })}
          style={styles.caption}
        />
      )}
    </View>
  );
}

/**
 * The plain field stops growing at 112, the same limit the rich editor gets.
 */
const styles = StyleSheet.create({
  mode: { alignSelf: 'flex-start', paddingHorizontal: 0 },
  editor: { borderRadius: radii.medium, overflow: 'hidden' },
  caption: { minHeight: 60, maxHeight: 112 },
});
