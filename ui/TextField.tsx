import { type ReactNode, type Ref, useState } from 'react';
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';

import { FieldError, FieldLabel } from './forms/FieldLabel';
import { radii, sizes, spacing, typeScale, useColors } from './theme';

export interface TextFieldProps extends TextInputProps {
  label: string;
  /** For pages whose title already says what to enter. */
  hidesLabel?: boolean;
  /** At the end of the label's line. */
  aside?: string;
  error?: string;
  left?: ReactNode;
  right?: ReactNode;
  ref?: Ref<TextInput>;
}

/** The server refuses longer texts, which may be after somebody has gone on without a network. */
const longestText = 20_000;

export function TextField({
  label,
  hidesLabel = false,
  aside,
  error,
  left,
  right,
  style,
  onFocus,
  onBlur,
  ...others
}: TextFieldProps) {
  const colors = useColors();
  const [isFocused, setFocused] = useState(false);
  const borderColor = error ? colors.danger : isFocused ? colors.accent : colors.outline;
  return (
    <View style={styles.field}>
      {!hidesLabel && <FieldLabel label={label} aside={aside} />}
      <View
        style={[
          styles.box,
          Boolean(left) && styles.wrapping,
          { backgroundColor: colors.surface, borderColor },
        ]}
      >
        {left}
        <TextInput
          accessibilityLabel={label}
          maxLength={others.multiline ? longestText : undefined}
          placeholderTextColor={colors.mutedText}
          selectionColor={colors.accent}
          style={[
            styles.input,
            others.multiline && styles.multiline,
            { color: others.editable === false ? colors.mutedText : colors.text },
            style,
          ]}
          onFocus={(event) => {
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            onBlur?.(event);
          }}
          {...others}
        />
        {right}
      </View>
      <FieldError error={error} />
    </View>
  );
}

const { fontSize, fontWeight } = typeScale.body;

const styles = StyleSheet.create({
  field: { gap: 6 },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: sizes.button,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
  // What stands before a long text goes above it where both don't fit.
  wrapping: { flexWrap: 'wrap', alignContent: 'stretch', rowGap: 0 },
  input: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    paddingVertical: spacing.snug,
    fontSize,
    fontWeight,
    // The box around it shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  multiline: { minHeight: 96, textAlignVertical: 'top' },
});
