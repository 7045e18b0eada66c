/*
 * Puts the rich text page, its tabs of tools, a footer and the sheets together on one overlay.
 * Tools do not touch the page directly: they get the `editor` object built here, which passes
 * commands on to the composer's handle. The selection flows back from the page and decides which
 * tools show and how they look. Closing and sending both ask the page for a snapshot before they
 * call the parent. The state lives in this component, which the parent must keep mounted for it to
 * last.
 */
import { type RefObject, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import type { Fields } from '@/base/fields';
import { keepsFocus } from '@/platform/touch/keepsFocus';
import { usePhoneInsets } from '@/ui/ClearAbove';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { KeyboardSpace } from '@/ui/KeyboardSpace';
import { Overlay } from '@/ui/Overlay';
import { SendButton } from '@/ui/SendButton';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { documentStatsOf } from '../../document/documentStats';
import type { OrvantaRichDocument } from '../../document/records';
import { copySelection, pasteText } from '../../editor/clipboard';
import type { RichComposerHandle, RichEditorSnapshot } from '../../editor/editorBridge';
import type { RichEditorSelectionState } from '../../editor/messages';
import { optimisticSelectionForCommand } from '../../editor/optimisticSelection';
import type { MediaKey } from '../../pictures/mediaFile';
import { OrvantaRichDocumentComposer } from '../editor/OrvantaRichDocumentComposer';
import { EditorHeader, EditorTabs } from './EditorHeader';
import { EditorSheet } from './editorSheets';
import { type EditorSheetKind, type EditorTab, type ExpandedEditor } from './editorTool';
import { pictureTools, selectionTools } from './expandedTools';
import { MoreTools } from './MoreTools';
import { newSheetTexts } from './sheetTexts';
import { type TabEntries, TabTools } from './TabTools';
import { ToolRow } from './ToolRow';

interface OrvantaExpandedRichEditorProps {
  /** The page in which one writes, while it shows. */
  editor: RefObject<RichComposerHandle | null>;
  /**
   * When false nothing is drawn, and the page is unmounted, but the chosen tab, sheet texts and
   * entries remain.
   */
  visible: boolean;
  document: OrvantaRichDocument;
  plainText: string;
  draftSaved: boolean;
  sending: boolean;
  /** A picture is being encrypted and uploaded. */
  uploading: boolean;
  /**
   * Blocks the send button just as `sending` does; `sending` also makes the button look busy.
   */
  sendDisabled: boolean;
  pictureKeys: () => Promise<MediaKey[]>;
  onDocumentChange: (document: OrvantaRichDocument, plainText: string) => void;
  /** Hides the editor, and takes over what it held last. */
  onClose: (snapshot: RichEditorSnapshot) => void;
  onSend: (snapshot: RichEditorSnapshot) => Promise<void>;
  onInsertImage: () => void;
  onClipboardImage: (dataUri: string, mimeType: string) => void;
}

/**
 * The first values for the tabs. This object is shared by the whole module, so changes are made on
 * copies and never on it.
 */
const newEntries: TabEntries = {
  tableSize: { rows: 3, cols: 3 },
  findQuery: '',
  replacementText: '',
};

/** Writes one message on a page of its own, with all tools. What was chosen in it outlives its closing. */
export function OrvantaExpandedRichEditor(props: OrvantaExpandedRichEditorProps) {
  // The handle is called `page` here, because `editor` below names the object that the tools use.
  const { editor: page, visible, document, plainText, uploading, onDocumentChange } = props;
  const colors = useColors();
  const insets = usePhoneInsets();
  // A ref changes at once, whereas state would change with the next render. A second press in
  // between therefore already finds it set.
  const isTaken = useRef(false);
  // Empty until a command is given or the page reports. The tools for selected words test `empty
  // === false`, so an unknown selection keeps them hidden.
  const [selection, setSelection] = useState<RichEditorSelectionState>({});
  const [activeTab, setActiveTab] = useState<EditorTab>('Write');
  const [openSheet, setOpenSheet] = useState<EditorSheetKind | null>(null);
  // Keeps the last kind of sheet after `openSheet` has gone back to null, so EditorSheet still
  // knows what it was showing. It needs some kind to begin with, and 'font' serves for that.
  const [shownSheet, setShownSheet] = useState<EditorSheetKind>('font');
  const [moreToolsVisible, setMoreToolsVisible] = useState(false);
  const [sheetTexts, setSheetTexts] = useState(newSheetTexts);
  const [entries, setEntries] = useState(newEntries);
  // Counted again when the document or its text changes, not when the tab, a sheet or the
  // selection does.
  const stats = useMemo(() => documentStatsOf(document, plainText), [document, plainText]);
  // Has to follow the last hook, since React needs the same hooks in every render, hidden or not.
  if (!visible) return null;

  // Made anew in each render, so its methods see the selection of that render.
  const editor: ExpandedEditor = {
    selection,
    // The expected selection is set before the page hears of the command, so that the buttons
    // respond without waiting for an answer. What the page reports afterwards replaces the guess
    // wherever the two differ.
    command(name: string, payload?: Fields) {
      setSelection(optimisticSelectionForCommand(selection, name, payload));
      page.current?.command(name, payload);
    },
    copySelection: (isCut) => void copySelection(page.current, isCut),
    pasteClipboard: () => void pasteText(page.current),
    insertText: (text) => page.current?.insertPlainText(text),
    openTab: setActiveTab,
    // Both are set on opening, while closing clears `openSheet` alone.
    openSheet(sheet) {
      setShownSheet(sheet);
      setOpenSheet(sheet);
    },
    showMoreTools: () => setMoreToolsVisible(true),
  };

  // The page may hold newer words than the props, so it is asked first. `latest` steps in when
  // there is no page or the snapshot fails, and closing goes through in either case.
  async function closeEditor() {
    const latest = { document, plainText };
    // With no page the whole chain, `catch` included, is skipped and gives undefined; the `??`
    // below covers that. A rejected snapshot is turned into `latest` here.
    const snapshot = await page.current?.getSnapshot().catch(() => latest);
    props.onClose(snapshot ?? latest);
  }

  // Unlike closing, sending does not fall back on the props: without a snapshot nothing is sent. A
  // missing page, a failed snapshot and a rejected `onSend` all end in the alert.
  async function send() {
    if (isTaken.current) return;
    isTaken.current = true;
    try {
      if (!page.current) throw new Error('Editor not ready');
      // Awaited, so that the guard holds until the parent has finished and a rejection lands in
      // the `catch` below.
      await props.onSend(await page.current.getSnapshot());
    } catch (error) {
      console.warn('[OrvantaRTF] send snapshot failed', error);
      brovikAlertAlert('Message not sent', 'The editor did not answer in time. Please try again.');
    } finally {
      // Released after success and failure alike; otherwise one failed attempt would block sending
      // until the component is mounted again.
      isTaken.current = false;
    }
  }

  // The bars above and below the page carry `keepsFocus`, as their buttons act on the text being
  // written. In `onSelectionChange` an equal report gives back the very object already in state,
  // which is what lets React skip the redraw. The footer's bottom padding is the larger of the
  // phone's inset and the small spacing, so a gap remains where the inset is 0.
  return (
    <Overlay
      aria-label="Rich Text Editor"
      animationType="none"
      statusBarTranslucent
      onRequestClose={() => void closeEditor()}
    >
      <KeyboardSpace style={[styles.screen, { backgroundColor: colors.bar }]}>
        <View {...keepsFocus} style={{ paddingTop: insets.top }}>
          <EditorHeader
            editor={editor}
            draftSaved={props.draftSaved}
            onClose={() => void closeEditor()}
          />
          <EditorTabs active={activeTab} onChoose={setActiveTab} />
          <View style={[styles.panel, { borderBottomColor: colors.border }]}>
            {selection.empty === false && <ToolRow tools={selectionTools} editor={editor} />}
            {selection.image && (
              <ToolRow tools={pictureTools} editor={editor}>
                <View style={styles.selected}>
                  <Icon name="image-outline" size={18} color="accent" />
                  <Text variant="label">Image</Text>
                </View>
              </ToolRow>
            )}
            <TabTools
              tab={activeTab}
              editor={editor}
              stats={stats}
              uploading={uploading}
              entries={entries}
              onEntriesChange={setEntries}
              onInsertImage={props.onInsertImage}
            />
          </View>
        </View>
        <OrvantaRichDocumentComposer
          ref={page}
          mode="expanded"
          document={document}
          placeholder="Start writing…"
          pictureKeys={props.pictureKeys}
          onDocumentChange={onDocumentChange}
          onSelectionChange={(reported) =>
            setSelection((shown) => (isSame(shown, reported) ? shown : reported))
          }
          onClipboardImage={props.onClipboardImage}
          onReady={() => page.current?.focus()}
        />
        <View
          {...keepsFocus}
          style={[styles.footer, { paddingBottom: Math.max(insets.bottom, spacing.small) }]}
        >
          <Icon name="document-text-outline" size={18} color="mutedText" />
          <Text variant="caption" color="mutedText" numberOfLines={1} style={styles.status}>
            {uploading
              ? 'Encrypting and inserting image…'
              : `${stats.words} words · ${stats.tables} tables · ${stats.images} images`}
          </Text>
          <IconButton
            icon="ellipsis-horizontal"
            label="More rich text tools"
            onPress={() => setMoreToolsVisible(true)}
          />
          <SendButton
            label="Send rich text message"
            disabled={props.sendDisabled || props.sending}
            busy={props.sending}
            onPress={() => void send()}
          />
        </View>
      </KeyboardSpace>
      <EditorSheet
        openSheet={openSheet}
        shownSheet={shownSheet}
        editor={editor}
        texts={sheetTexts}
        onTextsChange={setSheetTexts}
        onClose={() => setOpenSheet(null)}
      />
      <MoreTools
        visible={moreToolsVisible}
        editor={editor}
        onClose={() => setMoreToolsVisible(false)}
      />
    </Overlay>
  );
}

/** Most key presses change nothing of the formatting: then the tools are not drawn again. */
const isSame = (one: RichEditorSelectionState, other: RichEditorSelectionState) =>
  JSON.stringify(one) === JSON.stringify(other);

/**
 * `flex: 1` on the status text gives it the room the buttons leave, which keeps them at the right
 * edge and cuts long counts short.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  panel: { paddingVertical: spacing.tiny, borderBottomWidth: 1 },
  selected: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: spacing.small,
  },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    paddingTop: spacing.small,
    paddingHorizontal: spacing.medium,
  },
  status: { flex: 1 },
});
