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
import { markTools } from './markTools';
import { ToolButton } from './ToolButton';

interface OrvantaRichToolbarProps {
  /** Sends a command to the editor. */
  command: (name: string, payload?: Fields) => void;
  /** What the editor last said of the formatting at the caret. */
  selection?: RichEditorSelectionState;
  /** A picture is being encrypted and uploaded. */
  uploading?: boolean;
  onExpand?: () => void;
  onDisableRtf?: () => void;
  onInsertImage?: () => void;
  onInsertTable?: () => void;
  onCopySelection?: (cut: boolean) => void;
  onPasteSelection?: () => void;
}

type Marks = Partial<Record<keyof RichEditorSelectionState, boolean>>;

const usual: RichEditorSelectionState = {};
const nothing = () => {};

/** The formatting that is used most, on one line above the editor. */
export function OrvantaRichToolbar({
  command,
  selection = usual,
  uploading = false,
  onExpand = nothing,
  onDisableRtf = nothing,
  onInsertImage = nothing,
  onInsertTable = nothing,
  onCopySelection = nothing,
  onPasteSelection = nothing,
}: OrvantaRichToolbarProps) {
  const colors = useColors();
  const [sheet, setSheet] = useState<'font' | 'color' | 'list' | null>(null);
  // What a press will have done, until the editor's next report says it.
  const [pendingMarks, setPendingMarks] = useState<Marks>({});
  const [reported, setReported] = useState(selection);
  if (reported !== selection) {
    setReported(selection);
    setPendingMarks({});
  }

  const fontText = fontTextOf(selection);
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
          <ToolButton
            label="Choose font"
            text={!font || font.name === 'Inter' ? 'Aa' : font.name}
            textStyle={styles.font}
            onPress={() => setSheet('font')}
          >
            <Icon name="chevron-down" size={14} color="mutedText" />
          </ToolButton>
          {markTools.slice(0, 3).map(({ mark, label, text, command: toggle, style }) => {
            const isActive = pendingMarks[mark] ?? selection[mark] === true;
            return (
              <ToolButton
                key={mark}
                label={label}
                text={text}
                textStyle={style}
                active={isActive}
                onPress={() => {
                  setPendingMarks({ ...pendingMarks, [mark]: !isActive });
                  command(toggle);
                }}
              />
            );
          })}
          <ToolButton label="Text color" onPress={() => setSheet('color')}>
            <View style={styles.letter}>
              <Text variant="strong" color="softText" maxFontSizeMultiplier={1.2}>
                A
              </Text>
              <View style={[styles.colorBar, { backgroundColor: color }]} />
            </View>
          </ToolButton>
          <ToolButton
            label="Lists"
            icon="list"
            active={Boolean(selection.bulletList || selection.orderedList)}
            onPress={() => setSheet('list')}
          />
          <ToolButton
            label="Insert inline image"
            icon={uploading ? 'hourglass-outline' : 'image-outline'}
            disabled={uploading}
            onPress={onInsertImage}
          />
          <ToolButton
            label="Insert 2 by 2 rich text table"
            icon="grid-outline"
            onPress={onInsertTable}
          />
        </ScrollView>
        <IconButton icon="expand" label="Expand rich text editor" size={20} onPress={onExpand} />
      </View>
      {selection.empty === false && (
        <View style={[styles.clipboard, { borderTopColor: colors.border }]}>
          <ToolButton label="Copy" text="Copy" onPress={() => onCopySelection(false)} />
          <ToolButton label="Cut" text="Cut" onPress={() => onCopySelection(true)} />
          <ToolButton label="Paste" text="Paste" onPress={onPasteSelection} />
          <ToolButton label="Select all" text="Select all" onPress={() => command('selectAll')} />
        </View>
      )}
      <FontSheet isOpen={sheet === 'font'} {...sheetProps} />
      <ColorSheet isOpen={sheet === 'color'} {...sheetProps} />
      <ListSheet isOpen={sheet === 'list'} {...sheetProps} />
    </View>
  );
}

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
