/*
 * Draws the top of the expanded editor: a bar with the title, the state of the draft and the
 * history tools, and below it a row of tabs that scrolls sideways. Neither part keeps state of its
 * own. The parent passes in what is active or saved, and presses go back to it through `onClose`
 * and `onChoose`, while the history tools act through the `editor` they are given.
 */
import { ScrollView, StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { type EditorTab, EXPANDED_EDITOR_TABS, type ExpandedEditor } from './editorTool';
import { historyTools } from './expandedTools';
import { Tools } from './ToolRow';

interface EditorHeaderProps {
  editor: ExpandedEditor;
  /**
   * False is shown as a save still under way.
   */
  draftSaved: boolean;
  onClose: () => void;
}

/**
 * The chevron and "Done" call the same `onClose`, so both ways out behave alike.
 */
export const EditorHeader = ({ editor, draftSaved, onClose }: EditorHeaderProps) => (
  <View style={styles.header}>
    <IconButton icon="chevron-down" label="Collapse rich text editor" onPress={onClose} />
    <View style={styles.title}>
      <Text variant="strong" accessibilityRole="header" numberOfLines={1}>
        Rich Text Editor
      </Text>
      <View style={styles.draft}>
        <Icon
          name={draftSaved ? 'checkmark' : 'sync'}
          size={12}
          color={draftSaved ? 'success' : 'mutedText'}
        />
        <Text variant="caption" color="mutedText" numberOfLines={1}>
          {draftSaved ? 'Draft saved' : 'Saving draft…'}
        </Text>
      </View>
    </View>
    <Tools tools={historyTools} editor={editor} />
    <Button
      compact
      kind="link"
      label="Done"
      accessibilityLabel="Done editing"
      onPress={onClose}
      style={styles.done}
    />
  </View>
);

/**
 * The tab's value serves as key, caption and argument of `onChoose`, so the values must differ
 * from one another. Taps are let through while the keyboard is open; otherwise the first one would
 * merely close it. A tab is at least 36 high and `hitSlop` adds 4 above and below, which makes 44
 * to touch.
 */
export function EditorTabs({
  active,
  onChoose,
}: {
  active: EditorTab;
  onChoose: (tab: EditorTab) => void;
}) {
  const colors = useColors();
  return (
    <ScrollView
      horizontal
      accessibilityRole="tablist"
      keyboardShouldPersistTaps="always"
      showsHorizontalScrollIndicator={false}
      style={styles.tabs}
      contentContainerStyle={styles.tabList}
    >
      {EXPANDED_EDITOR_TABS.map((tab) => (
        <Touchable
          key={tab}
          accessibilityRole="tab"
          aria-selected={tab === active}
          hitSlop={4}
          onPress={() => onChoose(tab)}
          style={[styles.tab, tab === active && { backgroundColor: colors.pressed }]}
        >
          <Text
            variant="label"
            color={tab === active ? 'text' : 'mutedText'}
            maxFontSizeMultiplier={1.3}
          >
            {tab}
          </Text>
        </Touchable>
      ))}
    </ScrollView>
  );
}

/**
 * `minWidth: 0` lets the title shrink, so a narrow screen cuts its text short instead of pushing
 * the buttons out. `flexGrow: 0` stops the scroll view from taking the free height under the tabs.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: sizes.header,
    paddingHorizontal: spacing.tiny,
  },
  title: { flex: 1, minWidth: 0 },
  draft: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
  done: { paddingHorizontal: spacing.small },
  tabs: { flexGrow: 0 },
  tabList: { gap: spacing.tiny, paddingHorizontal: spacing.small },
  tab: {
    justifyContent: 'center',
    minHeight: 36,
    paddingHorizontal: spacing.snug,
    borderRadius: radii.round,
  },
});
