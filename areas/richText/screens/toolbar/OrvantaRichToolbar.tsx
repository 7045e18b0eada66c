/*
 * Draws the compact toolbar: a line of tools, a second line for the clipboard while something is
 * selected, and the sheets that the tools open. What shows as on comes from the selection the
 * editor reports, and presses go back through command or the owner's callbacks. Since a report
 * comes later than the press, the mark buttons show the expected state in the meantime, and a new
 * report takes its place.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import type { Fields } from '@/base/fields';
import { keepsFocus } from '@/platform/touch/keepsFocus';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { fontTextOf, namedFonts } from '../../editor/currentFont';
import type { RichEditorSelectionState } from '../../editor/messages';
import { ColorSheet, FontSheet, ListSheet, usualTextColor } from './compactSheets';
import { EditorToolButton } from './EditorToolButton';
import { markTools } from './markTools';

interface OrvantaRichToolbarProps {
  /** Sends a command to the editor. */
  command: (name: string, payload?: Fields) => void;
  /** What the editor last said of the formatting at the caret. */
  selection?: RichEditorSelectionState;
  /** A picture is being encrypted and uploaded. */
  uploading?: boolean;
  /** A tool shows only where it has something to do. */
  onExpand?: () => void;
  onDisableRtf?: () => void;
  /**
   * While uploading, the button stays in place with an hourglass and is disabled.
   */
  onInsertImage?: () => void;
  onInsertTable?: () => void;
  /**
   * True cuts and false copies. The clipboard line shows only where selection.empty is exactly
   * false, so it stays hidden as long as the editor has reported nothing.
   */
  onCopySelection?: (cut: boolean) => void;
  onPasteSelection?: () => void;
}

/**
 * A missing key means that no press awaits a report; false means that the mark was just switched
 * off.
 */
type Marks = Partial<Record<keyof RichEditorSelectionState, boolean>>;

/**
 * Kept outside the component so that a missing selection is the same object on each render. A
 * fresh {} as the default would differ from the reported one every time, and setting state while
 * rendering would then repeat until React stops it.
 */
const usual: RichEditorSelectionState = {};

/** The formatting that is used most, on one line above the editor. */
export function OrvantaRichToolbar({
  command,
  selection = usual,
  uploading = false,
  onExpand,
  onDisableRtf,
  onInsertImage,
  onInsertTable,
  onCopySelection,
  onPasteSelection,
}: OrvantaRichToolbarProps) {
  const colors = useColors();
  // One value for the three sheets, so at most one is open.
  const [sheet, setSheet] = useState<'font' | 'color' | 'list' | null>(null);
  // What a press will have done, until the editor's next report says it.
  const [pendingMarks, setPendingMarks] = useState<Marks>({});
  const [reported, setReported] = useState(selection);
  // Compared by identity, so a new report clears the pending marks even when its contents are
  // equal. The owner must keep passing the same object between reports, or the marks would be lost
  // early. Setting state while rendering makes React render again at once, before the old marks
  // reach the screen.
  if (reported !== selection) {
    setReported(selection);
    setPendingMarks({});
  }

  const fontText = fontTextOf(selection);
  // The first font found names the button; with none, or with Inter, it reads 'Aa'.
  const [font] = namedFonts(fontText);
  const color = selection.color || usualTextColor;
  const sheetProps = { command, selection, onClose: () => setSheet(null) };
  return (
    <View {...keepsFocus} style={[styles.toolbar, { borderBottomColor: colors.border }]}>
      <View style={styles.row}>
        <ScrollView
          horizontal
          keyboardShouldPersistTaps="always"
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.tools}
        >
          {onDisableRtf && (
            <Touchable
              feedback="fade"
              accessibilityLabel="RTF mode"
              hitSlop={{ top: 8, bottom: 8 }}
              onPress={onDisableRtf}
              style={[styles.mode, { backgroundColor: colors.accentSoft }]}
            >
              <Text
                variant="caption"
                color="accent"
                maxFontSizeMultiplier={1.2}
                style={styles.strong}
              >
                RTF
              </Text>
            </Touchable>
          )}
          <EditorToolButton
            label="Choose font"
            text={!font || font.name === 'Inter' ? 'Aa' : font.name}
            textStyle={styles.font}
            onPress={() => setSheet('font')}
          >
            <Icon name="chevron-down" size={14} color="mutedText" />
          </EditorToolButton>
          {markTools.slice(0, 3).map(({ mark, label, text, command: toggle, style }) => {
            // The ?? keeps a pending false, where || would fall through to the report: after a
            // press on a mark that is on, the button goes off at once although the selection still
            // says true.
            const isActive = pendingMarks[mark] ?? selection[mark] === true;
            return (
              <EditorToolButton
                key={mark}
                label={label}
                text={text}
                textStyle={style}
                active={isActive}
                onPress={() => {
                  // Two presses on a mark that is off, with a render between them and no report
                  // yet, store true and then false, and both send the toggle, so the button keeps
                  // step with the presses.
                  setPendingMarks({ ...pendingMarks, [mark]: !isActive });
                  command(toggle);
                }}
              />
            );
          })}
          <EditorToolButton label="Text color" onPress={() => setSheet('color')}>
            <View style={styles.letter}>
              <Text variant="strong" color="softText" maxFontSizeMultiplier={1.2}>
                A
              </Text>
              <View style={[styles.colorBar, { backgroundColor: color }]} />
            </View>
          </EditorToolButton>
          <EditorToolButton
            label="Lists"
            icon="list"
            active={Boolean(selection.bulletList || selection.orderedList)}
            onPress={() => setSheet('list')}
          />
          {onInsertImage && (
            <EditorToolButton
              label="Insert inline image"
              icon={uploading ? 'hourglass-outline' : 'image-outline'}
              disabled={uploading}
              onPress={onInsertImage}
            />
          )}
          {onInsertTable && (
            <EditorToolButton
              label="Insert 2 by 2 rich text table"
              icon="grid-outline"
              onPress={onInsertTable}
            />
          )}
        </ScrollView>
        {onExpand && (
          <IconButton icon="expand" label="Expand rich text editor" size={20} onPress={onExpand} />
        )}
      </View>
      {selection.empty === false && (
        <View style={[styles.clipboard, { borderTopColor: colors.border }]}>
          {onCopySelection && (
            <>
              <EditorToolButton label="Copy" text="Copy" onPress={() => onCopySelection(false)} />
              <EditorToolButton label="Cut" text="Cut" onPress={() => onCopySelection(true)} />
            </>
          )}
          {onPasteSelection && (
            <EditorToolButton label="Paste" text="Paste" onPress={onPasteSelection} />
          )}
          <EditorToolButton
            label="Select all"
            text="Select all"
            onPress={() => command('selectAll')}
          />
        </View>
      )}
      <FontSheet isOpen={sheet === 'font'} {...sheetProps} />
      <ColorSheet isOpen={sheet === 'color'} {...sheetProps} />
      <ListSheet isOpen={sheet === 'list'} {...sheetProps} />
    </View>
  );
}

/**
 * The width limit on font cuts a long font name on its one line, so it takes no more than 110 from
 * the other tools.
 */
const styles = StyleSheet.create({
  toolbar: { borderBottomWidth: 1 },
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 46 },
  tools: { alignItems: 'center', paddingLeft: spacing.snug },
  mode: {
    justifyContent: 'center',
    minHeight: 28,
    marginRight: spacing.tiny,
    paddingHorizontal: 10,
    borderRadius: radii.round,
  },
  strong: { fontWeight: '700' },
  font: { maxWidth: 110 },
  letter: { alignItems: 'center' },
  colorBar: { width: 18, height: 3, marginTop: -1, borderRadius: 2 },
  clipboard: { flexDirection: 'row', borderTopWidth: 1 },
});
