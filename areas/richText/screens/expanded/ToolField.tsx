/*
 * Wraps a TextInput in the theme's colours and spreads the caller's props after its own settings,
 * so each of them can be replaced. A style from the caller takes the place of the whole style here
 * instead of adding to it.
 */
import { StyleSheet, TextInput, type TextInputProps } from 'react-native';

import { radii, sizes, spacing, typeScale, useColors } from '@/ui/theme';

/** A short entry among tools. Its placeholder names it. */
export function ToolField(props: TextInputProps & { placeholder: string }) {
  const colors = useColors();
  return (
    <TextInput
      accessibilityLabel={props.placeholder}
      autoCapitalize="none"
      placeholderTextColor={colors.mutedText}
      selectionColor={colors.accent}
      style={[styles.field, { color: colors.text, backgroundColor: colors.raised }]}
      {...props}
    />
  );
}

/**
 * Just the size is taken from the body type.
 */
const { fontSize } = typeScale.body;

const styles = StyleSheet.create({
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.snug,
    fontSize,
    borderRadius: radii.medium,
  },
});
