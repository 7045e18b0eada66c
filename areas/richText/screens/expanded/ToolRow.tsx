/*
 * Turns tool descriptions into buttons, either bare through Tools or inside a sideways scroller
 * through ToolRow. Each button asks its tool whether it is on for the current selection, and a
 * press hands the tool the whole editor. Taps in the scroller reach the tools while the keyboard
 * is up, without closing it first.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { spacing, useColors } from '@/ui/theme';
import { EditorToolButton } from '../toolbar/EditorToolButton';
import type { EditorTool, ExpandedEditor } from './editorTool';

interface ToolsProps {
  tools: EditorTool[];
  editor: ExpandedEditor;
}

/**
 * The label doubles as the React key, so labels must differ within one list. A tool without active
 * yields undefined here, which leaves its button neither on nor off.
 */
export const Tools = ({ tools, editor }: ToolsProps) =>
  tools.map(({ label, text, textStyle, icon, lines, active, press }) => (
    <EditorToolButton
      key={label}
      label={label}
      text={text}
      textStyle={textStyle}
      icon={icon}
      active={active?.(editor.selection)}
      onPress={() => press(editor)}
    >
      {lines && <Lines side={lines} />}
    </EditorToolButton>
  ));

/**
 * The box is as wide as the long lines, 18, so the side shows in the short ones: at 11 wide they
 * leave 7 free on the left for 'right'.
 */
const sides = { left: 'flex-start', center: 'center', right: 'flex-end' } as const;

/** A paragraph in small. */
function Lines({ side }: { side: keyof typeof sides }) {
  const colors = useColors();
  return (
    <View style={[styles.lines, { alignItems: sides[side] }]}>
      {[18, 11, 18, 11].map((width, index) => (
        <View key={index} style={[styles.line, { width, backgroundColor: colors.softText }]} />
      ))}
    </View>
  );
}

interface ToolRowProps extends ToolsProps {
  /** Stands before the tools, and scrolls with them. */
  children?: ReactNode;
}

/** Tools on one line that scrolls sideways. */
export const ToolRow = ({ children, ...tools }: ToolRowProps) => (
  <ScrollView
    horizontal
    keyboardShouldPersistTaps="always"
    showsHorizontalScrollIndicator={false}
    style={styles.row}
    contentContainerStyle={styles.tools}
  >
    {children}
    <Tools {...tools} />
  </ScrollView>
);

const styles = StyleSheet.create({
  row: { flexGrow: 0 },
  tools: { alignItems: 'center', gap: 2, paddingHorizontal: spacing.small },
  lines: { gap: 3, width: 18 },
  line: { height: 2, borderRadius: 1 },
});
