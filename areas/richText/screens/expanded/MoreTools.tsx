/*
 * Shows the seldom used tools on a card over a dimmed screen. The parent decides through `visible`
 * whether it is there; a press on a tool, a press beside the card or a request to go back leads to
 * `onClose`.
 */
import { Pressable, StyleSheet, View } from 'react-native';

import { Overlay } from '@/ui/Overlay';
import { Text } from '@/ui/Text';
import { elevation, radii, spacing, useColors } from '@/ui/theme';
import { type ExpandedEditor } from './editorTool';
import { moreTools } from './expandedTools';
import { Tools } from './ToolRow';

interface MoreToolsProps {
  visible: boolean;
  editor: ExpandedEditor;
  onClose: () => void;
}

/** What is used now and then, so that the tabs keep to what is used often. */
export function MoreTools({ visible, editor, onClose }: MoreToolsProps) {
  const colors = useColors();
  // Stands below `useColors`, because hooks must run in the same order whether the card is visible
  // or not.
  if (!visible) return null;
  // Works on copies, so the shared `moreTools` keep their own `press`.
  const tools = moreTools.map((tool) => ({
    ...tool,
    // The tool acts first and the card closes after it, within the same press.
    press(pressed: ExpandedEditor) {
      tool.press(pressed);
      onClose();
    },
  }));
  // The card claims touches that none of its tools take. Without that, a tap on its heading or
  // padding would reach the Pressable around it and close the card.
  return (
    <Overlay transparent animationType="fade" aria-label="More tools" onRequestClose={onClose}>
      <Pressable
        accessibilityLabel="Close more tools"
        onPress={onClose}
        style={[styles.screen, { backgroundColor: colors.scrim }]}
      >
        <View
          onStartShouldSetResponder={() => true}
          style={[styles.card, { backgroundColor: colors.surface }]}
        >
          <Text variant="heading">More tools</Text>
          <View style={styles.tools}>
            <Tools tools={tools} editor={editor} />
          </View>
          <Text variant="caption" color="mutedText">
            Advanced tools stay here so the writing surface remains usable on a phone.
          </Text>
        </View>
      </Pressable>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end', alignItems: 'center', padding: spacing.medium },
  card: {
    gap: spacing.snug,
    width: '100%',
    maxWidth: 420,
    marginBottom: 72,
    padding: spacing.gutter,
    borderRadius: radii.large,
    boxShadow: elevation.floating,
  },
  tools: { flexDirection: 'row', flexWrap: 'wrap', gap: 2, marginHorizontal: -spacing.small },
});
