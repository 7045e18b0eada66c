import { Children, type PropsWithChildren, useState } from 'react';
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';

import { Text } from '../Text';
import { radii, typeScale, useColors } from '../theme';

/** Fields that belong together, in one outline with lines between them. */
export function FieldGroup({ children }: PropsWithChildren) {
  const colors = useColors();
  return (
    <View style={[styles.group, { borderColor: colors.outline }]}>
      {Children.toArray(children).map((field, index) => (
        <View key={index} style={index > 0 && { borderTopWidth: 1, borderColor: colors.border }}>
          {field}
        </View>
      ))}
    </View>
  );
}

interface FieldRowProps extends PropsWithChildren {
  /** How the fields share the width, with a number for each. Unless given, they are equally wide. */
  shares?: readonly number[];
}

/** Up to three short fields of a group side by side. */
export function FieldRow({ shares, children }: FieldRowProps) {
  const colors = useColors();
  return (
    <View style={styles.row}>
      {Children.toArray(children).map((field, index) => (
        <View
          key={index}
          style={[
            { flex: shares?.[index] ?? 1 },
            index > 0 && { borderLeftWidth: 1, borderColor: colors.border },
          ]}
        >
          {field}
        </View>
      ))}
    </View>
  );
}

interface PromptFieldProps extends TextInputProps {
  /** Inside the field while it is empty, and above what was typed. */
  prompt: string;
}

/** A field of a group. */
export function PromptField({ prompt, style, onFocus, onBlur, ...others }: PromptFieldProps) {
  const colors = useColors();
  const [isFocused, setFocused] = useState(false);
  return (
    <View
      style={[
        styles.field,
        isFocused && { borderColor: colors.accent, borderRadius: radii.medium - 1 },
      ]}
    >
      {Boolean(others.value) && (
        <Text aria-hidden variant="caption" color="mutedText">
          {prompt}
        </Text>
      )}
      <TextInput
        accessibilityLabel={prompt}
        placeholder={prompt}
        placeholderTextColor={colors.mutedText}
        selectionColor={colors.accent}
        style={[styles.input, { color: colors.text }, style]}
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
    </View>
  );
}

const { fontSize, fontWeight, lineHeight } = typeScale.body;

const styles = StyleSheet.create({
  group: { borderWidth: 1, borderRadius: radii.medium, overflow: 'hidden' },
  row: { flexDirection: 'row' },
  field: {
    flexGrow: 1,
    justifyContent: 'center',
    minHeight: 54,
    paddingHorizontal: 13,
    paddingVertical: 6,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  input: {
    flexGrow: 1,
    minWidth: 0,
    minHeight: lineHeight,
    padding: 0,
    fontSize,
    fontWeight,
    // The field around it shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
