/*
 * Draws a text input in a rounded box, led by a search icon or, while `busy`, a spinner of the
 * same size, so that the text doesn't shift. The caller holds the text: typing and the clear
 * button both go through `onChangeText`, and the field changes once a new `value` comes back.
 * Remaining props are spread last on the input, so a caller can override defaults such as
 * `autoCorrect`.
 */
import { type Ref, useContext } from 'react';
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';

import { Icon } from './Icon';
import { IconButton } from './IconButton';
import { IsOnSheet } from './Sheet';
import { Spinner } from './Spinner';
import { radii, sizes, typeScale, useColors } from './theme';

interface SearchFieldProps extends TextInputProps {
  value: string;
  onChangeText: (text: string) => void;
  placeholder: string;
  /** For screen readers, on the button that empties the field. */
  clearLabel?: string;
  /** A search is running. Earlier results may still show. */
  busy?: boolean;
  /**
   * Reaches the `TextInput` with the other props, so a caller can focus it.
   */
  ref?: Ref<TextInput>;
}

export function SearchField({
  style,
  busy = false,
  clearLabel = 'Clear search',
  editable = true,
  ...others
}: SearchFieldProps) {
  const colors = useColors();
  // A sheet is itself painted in `surface`, so the box would vanish there without `raised`.
  const backgroundColor = useContext(IsOnSheet) ? colors.raised : colors.surface;
  return (
    <View style={[styles.box, { backgroundColor }]}>
      {busy ? (
        <Spinner size={20} color="mutedText" />
      ) : (
        <Icon name="search" size={20} color="mutedText" />
      )}
      <TextInput
        accessibilityLabel={others.placeholder}
        autoCapitalize="none"
        autoCorrect={false}
        placeholderTextColor={colors.mutedText}
        returnKeyType="search"
        selectionColor={colors.accent}
        editable={editable}
        style={[styles.input, { color: editable ? colors.text : colors.mutedText }, style]}
        {...others}
      />
      {editable && others.value !== '' && (
        <IconButton
          icon="close-circle"
          label={clearLabel}
          size={18}
          color="mutedText"
          onPress={() => others.onChangeText('')}
        />
      )}
    </View>
  );
}

/**
 * Must stand above `styles`, which reads both while the module loads.
 */
const { fontSize, fontWeight } = typeScale.body;

/**
 * `alignSelf: 'stretch'` makes the input as high as the box, so that presses near its edges focus
 * it too.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: sizes.touch,
    paddingLeft: 14,
    borderRadius: radii.medium,
  },
  input: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    paddingVertical: 0,
    fontSize,
    fontWeight,
    // Without a frame: the caret shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
