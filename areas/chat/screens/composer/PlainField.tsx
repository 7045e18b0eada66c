import type { Ref } from 'react';
import { Platform, StyleSheet, TextInput, type TextInputKeyPressEvent } from 'react-native';

import { spacing, typeScale, useColors } from '@/ui/theme';
import { handleTextChange } from '../..';
import { useChat, useChatScreen } from '../chatContext';

interface PlainFieldProps {
  ref: Ref<TextInput>;
  label: string;
  placeholder: string;
  /** Off while formatted text would lose its formatting here. */
  editable: boolean;
  onSend: () => void;
}

/** The phone's own field: the quickest way to write words. */
export function PlainField({ ref, label, placeholder, editable, onSend }: PlainFieldProps) {
  const colors = useColors();
  const { chat } = useChatScreen();
  const text = useChat((state) => state.plainText);
  return (
    <TextInput
      ref={ref}
      multiline
      autoFocus={hasOwnKeyboard}
      editable={editable}
      accessibilityLabel={label}
      placeholder={placeholder}
      placeholderTextColor={colors.mutedText}
      selectionColor={colors.accent}
      submitBehavior="newline"
      value={text}
      onChangeText={(changed) => handleTextChange(chat, changed)}
      onKeyPress={(event) => {
        if (!isSendKey(event)) return;
        event.preventDefault();
        onSend();
      }}
      style={[styles.input, growing, { color: colors.text }]}
    />
  );
}

const isInBrowser = Platform.OS === 'web';

/** A computer, where one writes at once. A phone's keyboard would cover the messages. */
export const hasOwnKeyboard = isInBrowser && window.matchMedia('(hover: hover)').matches;

/** In a browser Enter sends, except with Shift and while it ends a word of an input method. */
function isSendKey({ nativeEvent }: TextInputKeyPressEvent): boolean {
  const { key, shiftKey, isComposing } = nativeEvent as Partial<KeyboardEvent>;
  return isInBrowser && key === 'Enter' && !shiftKey && !isComposing;
}

/** Phones let the field grow by themselves. */
const growing: object | null = isInBrowser ? { fieldSizing: 'content' } : null;

const { fontSize, lineHeight } = typeScale.body;

const styles = StyleSheet.create({
  input: {
    flexShrink: 1,
    minHeight: 42,
    maxHeight: 168,
    paddingTop: 10,
    paddingBottom: 2,
    paddingHorizontal: spacing.medium,
    fontSize,
    lineHeight,
    // The shell around it is the field's frame.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
