/*
 * Draws a button in the shape of a text field, with an optional label above and an error below. It
 * holds no value and opens nothing itself: the caller passes the text to show and reacts to the
 * press, usually by opening a sheet.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '../Icon';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { radii, sizes, spacing, useColors } from '../theme';
import { FieldError, FieldLabel } from './FieldLabel';

interface FieldButtonProps {
  label: string;
  /** For pages whose title already says what to choose. */
  hidesLabel?: boolean;
  /**
   * Falls back to `label`, so a field with a hidden label still has a name for screen readers.
   */
  accessibilityLabel?: string;
  /** "" if nothing is chosen yet. */
  value: string;
  /** Below the value. */
  note?: string;
  placeholder?: string;
  icon?: IconName;
  /**
   * Besides the message below, it turns the outline to the danger colour. An empty string keeps
   * the usual outline.
   */
  error?: string;
  /**
   * Blocks the press and mutes the value, which then has the same colour as a placeholder.
   */
  disabled?: boolean;
  onPress: () => void;
}

/** Looks like a field, and opens a choice instead of the keyboard. */
export function FieldButton({
  label,
  hidesLabel = false,
  accessibilityLabel = label,
  value,
  note,
  placeholder = 'Choose',
  icon,
  error,
  disabled = false,
  onPress,
}: FieldButtonProps) {
  const colors = useColors();
  // Unique for each field, so that several on a page each point to their own value. The element
  // with this id also holds the note, which therefore belongs to the description.
  const valueId = useId();
  return (
    <View style={styles.field}>
      {!hidesLabel && <FieldLabel label={label} />}
      <Touchable
        accessibilityLabel={accessibilityLabel}
        accessibilityValue={{ text: value }}
        // In browsers, buttons have no value.
        aria-describedby={valueId}
        disabled={disabled}
        onPress={onPress}
        style={[
          styles.box,
          { backgroundColor: colors.surface, borderColor: error ? colors.danger : colors.outline },
        ]}
      >
        {icon && <Icon name={icon} size={20} color="mutedText" />}
        <View id={valueId} style={styles.value}>
          <Text
            variant={note ? 'strong' : 'body'}
            color={value && !disabled ? 'text' : 'mutedText'}
          >
            {value || placeholder}
          </Text>
          {note && (
            <Text variant="note" color="mutedText">
              {note}
            </Text>
          )}
        </View>
        <Icon name="chevron-down" size={16} color="mutedText" />
      </Touchable>
      <FieldError error={error} />
    </View>
  );
}

/**
 * The box has a least height rather than a fixed one, so a note or a long value makes it grow.
 * `value` takes the spare width and keeps the arrow at the end.
 */
const styles = StyleSheet.create({
  field: { gap: 6 },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: sizes.button,
    paddingHorizontal: 14,
    paddingVertical: spacing.snug,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
  value: { flex: 1 },
});
