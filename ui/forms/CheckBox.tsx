import { StyleSheet, View } from 'react-native';

import { Icon } from '../Icon';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { sizes, spacing, useColors } from '../theme';

interface CheckBoxProps {
  /** Shown in full: nobody agrees to a shortened sentence. */
  label: string;
  /** Above the label, for what kind of thing it is. */
  caption?: string;
  /** Below the label. */
  note?: string;
  isChecked: boolean;
  onChange: (isChecked: boolean) => void;
  disabled?: boolean;
  /** For rows of a Card without padding. */
  inset?: boolean;
  /** A line above. For every row of a card but the first. */
  separator?: boolean;
}

export function CheckBox({
  label,
  caption,
  note,
  isChecked,
  onChange,
  disabled = false,
  inset = false,
  separator = false,
}: CheckBoxProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityRole="checkbox"
      aria-checked={isChecked}
      disabled={disabled}
      onPress={() => onChange(!isChecked)}
      style={[
        styles.row,
        inset && styles.inset,
        separator && { borderTopWidth: 1, borderColor: colors.border },
      ]}
    >
      <View
        style={[
          styles.box,
          isChecked
            ? { borderColor: 'transparent', backgroundColor: colors.accent }
            : { borderColor: colors.mutedText },
          disabled && styles.faded,
        ]}
      >
        {isChecked && <Icon name="checkmark" size={16} color="onAccent" />}
      </View>
      <View style={styles.words}>
        {Boolean(caption) && (
          <Text variant="caption" color="mutedText">
            {caption}
          </Text>
        )}
        <Text color={disabled ? 'mutedText' : 'text'}>{label}</Text>
        {Boolean(note) && (
          <Text variant="note" color="mutedText">
            {note}
          </Text>
        )}
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  // The box stands beside the first line of a long sentence.
  row: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: spacing.snug,
    minHeight: sizes.touch,
    paddingVertical: 11,
  },
  inset: {
    alignItems: 'center',
    minHeight: 56,
    paddingHorizontal: spacing.medium,
    paddingVertical: 10,
  },
  box: {
    flexShrink: 0,
    alignItems: 'center',
    justifyContent: 'center',
    width: 22,
    height: 22,
    borderWidth: 2,
    borderRadius: 7,
  },
  faded: { opacity: 0.45 },
  words: { flexShrink: 1, gap: 2 },
});
