/*
 * Shows the reactions in a row that floats above a scrim filling the screen. The scrim comes
 * before the row, so the row lies on top and gets its own presses, while a press elsewhere closes.
 * It is visible for as long as it is mounted.
 */
import { Pressable, StyleSheet, View } from 'react-native';

import { Overlay } from '@/ui/Overlay';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { elevation, radii, spacing, useColors } from '@/ui/theme';
import { chatReactions } from '../..';

interface ReactionPickerProps {
  onChoose: (emoji: string) => void;
  onClose: () => void;
}

/**
 * A choice is only reported: onClose isn't called for it, so the caller has to remove the picker.
 * The emojis serve as keys and mustn't repeat.
 */
export function ReactionPicker({ onChoose, onClose }: ReactionPickerProps) {
  const colors = useColors();
  return (
    <Overlay transparent visible aria-label="React" animationType="fade" onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Close"
        onPress={onClose}
        style={[StyleSheet.absoluteFill, { backgroundColor: colors.scrim }]}
      />
      <View style={[styles.row, { backgroundColor: colors.raised }]}>
        {chatReactions.map((emoji) => (
          <Touchable
            key={emoji}
            accessibilityLabel={emoji}
            onPress={() => onChoose(emoji)}
            style={styles.reaction}
          >
            <Text style={styles.emoji}>{emoji}</Text>
          </Touchable>
        ))}
      </View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  row: {
    position: 'absolute',
    bottom: 120,
    flexDirection: 'row',
    alignSelf: 'center',
    padding: spacing.tiny,
    borderRadius: radii.round,
    boxShadow: elevation.floating,
  },
  reaction: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.round,
  },
  emoji: { fontSize: 28, lineHeight: 36 },
});
