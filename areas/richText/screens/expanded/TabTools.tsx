/*
 * Chooses the tools under the tab row: one case per tab, most of them a row of ready-made tools
 * bound to `editor`. The Table tab also depends on the selection, offering a size picker outside a
 * table and table tools inside one. What is entered in the Table and Review tabs is kept by the
 * parent in `entries`, so switching tabs does not lose it. Font and colour buttons show the
 * formatting at the caret and open sheets through `editor.openSheet`.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import type { DocumentStats } from '../../document/documentStats';
import { currentFontName } from '../../editor/currentFont';
import { EditorToolButton } from '../toolbar/EditorToolButton';
import { usualColor } from './colorSheets';
import { currentFontSize } from './editorSheets';
import { type EditorTab, type ExpandedEditor } from './editorTool';
import {
  editorMarkTools,
  insertTools,
  pageTools,
  paragraphTools,
  scriptTools,
  styleTools,
  tableTools,
  writeTools,
} from './expandedTools';
import { ReviewTools, type SearchTexts } from './ReviewTools';
import { TablePicker, type TableSize } from './TablePicker';
import { ToolRow, Tools } from './ToolRow';

/** What the tabs remember while the editor is closed. */
export interface TabEntries extends SearchTexts {
  /**
   * The size last picked, offered again for the next table.
   */
  tableSize: TableSize;
}

interface TabToolsProps {
  tab: EditorTab;
  editor: ExpandedEditor;
  stats: DocumentStats;
  uploading: boolean;
  entries: TabEntries;
  /**
   * Takes the complete entries, so a caller that changes one part must carry the others over.
   */
  onEntriesChange: (entries: TabEntries) => void;
  onInsertImage: () => void;
}

export function TabTools({ tab, editor, entries, onEntriesChange, ...others }: TabToolsProps) {
  // `command` is called apart from its object, as `openSheet` is in Looks, so an ExpandedEditor
  // must not rely on `this` in them.
  const { selection, command } = editor;
  // There is no default case: a tab added to EditorTab needs its own case here before it shows any
  // tools.
  switch (tab) {
    // The font and colour buttons are passed as children, since they show current values and are
    // not entries of a tool list.
    case 'Write':
      return (
        <ToolRow tools={[...editorMarkTools, ...writeTools]} editor={editor}>
          <Looks editor={editor} />
        </ToolRow>
      );
    case 'Text':
      return (
        <ToolRow tools={[...styleTools, ...editorMarkTools, ...scriptTools]} editor={editor} />
      );
    case 'Paragraph':
      return <ToolRow tools={paragraphTools} editor={editor} />;
    // While a picture is on its way the button is disabled and its words and icon change, so a
    // second one cannot be started from here. The tools wrap onto further lines in this tab.
    case 'Insert':
      return (
        <View style={styles.wrapping}>
          <EditorToolButton
            label={others.uploading ? 'Adding image' : 'Insert image'}
            text={others.uploading ? 'Adding...' : 'Image'}
            icon={others.uploading ? 'hourglass-outline' : 'image-outline'}
            disabled={others.uploading}
            onPress={others.onInsertImage}
          />
          <Tools tools={insertTools} editor={editor} />
        </View>
      );
    case 'Table':
      // A selection that has not been reported yet counts as being outside a table.
      if (!selection.table) {
        // Picking a size changes just `tableSize` and leaves the search texts alone. With 3 rows
        // and 3 columns the command gets `{ rows: 3, cols: 3, withHeaderRow: true }`.
        const { tableSize } = entries;
        return (
          <TablePicker
            size={tableSize}
            onChange={(size) => onEntriesChange({ ...entries, tableSize: size })}
            onInsert={() => command('insertTable', { ...tableSize, withHeaderRow: true })}
          />
        );
      }
      // Reached with the caret in a table. Deleting it stands apart from the row of other table
      // tools.
      return (
        <>
          <View style={styles.status}>
            <Icon name="grid-outline" size={18} color="accent" />
            <Text variant="label" style={styles.words}>
              Table selected
            </Text>
            <EditorToolButton
              label="Delete table"
              text="Delete table"
              onPress={() => command('deleteTable')}
            />
          </View>
          <ToolRow tools={tableTools} editor={editor} />
        </>
      );
    case 'Page':
      return (
        <>
          <View style={styles.status}>
            <Icon name="document-text-outline" size={20} color="accent" />
            <View style={styles.words}>
              <Text variant="label">Document layout</Text>
              <Text variant="caption" color="mutedText">
                Continuous portrait document. Only layout controls preserved by the Orvanta document
                format are shown.
              </Text>
            </View>
          </View>
          <ToolRow tools={pageTools} editor={editor} />
        </>
      );
    // ReviewTools knows of the two search texts only. Spreading its answer over `entries` keeps
    // the table size whatever it returns.
    case 'Review':
      return (
        <ReviewTools
          editor={editor}
          stats={others.stats}
          search={entries}
          onSearchChange={(search) => onEntriesChange({ ...entries, ...search })}
        />
      );
  }
}

/**
 * Colours the bar of the highlight button when the selection has no highlight. The button is then
 * not marked active, which tells this colour from a real highlight.
 */
const usualHighlight = '#FFF59D';

/** The font and the colours at the caret, and where to choose others. */
function Looks({ editor: { selection, openSheet } }: { editor: ExpandedEditor }) {
  // The bars have an outline, so that a colour close to the button's own background can still be
  // seen.
  const colors = useColors();
  const chevron = <Icon name="chevron-down" size={14} color="mutedText" />;
  const bar = (color: string) => (
    <View style={[styles.bar, { backgroundColor: color, borderColor: colors.outline }]} />
  );
  // The colours fall back with `||`, so an empty string is replaced as well as a missing value.
  // The size is turned into a string because the button takes text.
  return (
    <>
      <EditorToolButton
        label="Choose font family"
        text={currentFontName(selection)}
        textStyle={styles.font}
        onPress={() => openSheet('font')}
      >
        {chevron}
      </EditorToolButton>
      <EditorToolButton
        label="Choose font size"
        text={String(currentFontSize(selection.fontSize))}
        onPress={() => openSheet('size')}
      >
        {chevron}
      </EditorToolButton>
      <EditorToolButton label="Text color" onPress={() => openSheet('color')}>
        <View style={styles.sign}>
          <Text variant="strong" color="softText" maxFontSizeMultiplier={1.2}>
            A
          </Text>
          {bar(selection.color || usualColor)}
        </View>
      </EditorToolButton>
      <EditorToolButton
        label="Highlight color"
        active={Boolean(selection.highlightColor)}
        onPress={() => openSheet('highlight')}
      >
        <View style={styles.sign}>
          <Icon name="color-fill-outline" size={20} color="softText" />
          {bar(selection.highlightColor || usualHighlight)}
        </View>
      </EditorToolButton>
    </>
  );
}

/**
 * The width limit on the font name keeps a long one from crowding the buttons after it. `words`
 * takes the free width, which moves the delete button to the right edge.
 */
const styles = StyleSheet.create({
  wrapping: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: spacing.small },
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    paddingLeft: spacing.medium,
    paddingRight: spacing.small,
  },
  words: { flex: 1, minWidth: 0 },
  font: { maxWidth: 130 },
  sign: { alignItems: 'center' },
  bar: { width: 20, height: 5, borderWidth: 1, borderRadius: 3 },
});
