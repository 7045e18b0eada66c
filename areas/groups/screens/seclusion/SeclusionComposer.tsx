/*
 * Provides the input line of a seclusion discussion. The discussion's store says whether writing
 * is possible at all, its tasks say whether something is under way, and the text itself is a draft
 * kept per session. Once the discussion is closed, a notice takes the place of the input.
 */
import { StyleSheet, TextInput, View } from 'react-native';
import { useStore } from 'zustand';

import { useDraft } from '@/store/useDraft';
import { useTaskOf } from '@/store/useTask';
import { SendButton } from '@/ui/SendButton';
import { Text } from '@/ui/Text';
import { sizes, spacing, typeScale, useColors } from '@/ui/theme';
import type { Seclusion } from '../../seclusion/openSeclusion';

export function SeclusionComposer({ seclusion }: { seclusion: Seclusion }) {
  const colors = useColors();
  const { keyReady, closed } = useStore(seclusion.store);
  const { isBusy } = useTaskOf(seclusion.tasks);
  // Called before the closed check because hooks must run on each render, also on the one in which
  // the discussion closes.
  const [draft, setDraft, dropDraft] = useDraft(`seclusion:${seclusion.sessionId}`, '');
  if (closed) {
    return (
      <Text variant="note" color="mutedText" style={styles.closed}>
        This Seclusion Discussion is closed. The main Group continues normally.
      </Text>
    );
  }
  // Blank input such as "  " cannot be sent. The field is locked by the same key and busy
  // conditions, so the text does not change while it is being sent.
  const canSend = keyReady && !isBusy && draft.trim() !== '';
  async function send() {
    // The draft goes only after send reports success; otherwise the text stays for another try. It
    // is passed on as typed, without trimming.
    if (await seclusion.send(draft)) dropDraft();
  }
  return (
    <View style={[styles.shell, { backgroundColor: colors.raised }]}>
      <TextInput
        multiline
        accessibilityLabel="Message privately"
        placeholder={keyReady ? 'Message privately…' : 'Preparing secure discussion…'}
        placeholderTextColor={colors.mutedText}
        selectionColor={colors.accent}
        editable={keyReady && !isBusy}
        value={draft}
        onChangeText={setDraft}
        style={[styles.input, { color: colors.text }]}
      />
      <SendButton disabled={!canSend} busy={isBusy} onPress={() => void send()} />
    </View>
  );
}

/**
 * Taken from the body style because this is React Native's plain TextInput, which does not get the
 * type scale by itself.
 */
const { fontSize, fontWeight } = typeScale.body;

const styles = StyleSheet.create({
  closed: { padding: spacing.gutter, textAlign: 'center' },
  shell: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: spacing.small,
    margin: spacing.small,
    padding: spacing.tiny,
    paddingLeft: spacing.medium,
    borderRadius: 26,
  },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: sizes.touch,
    maxHeight: 132,
    paddingVertical: 10,
    fontSize,
    fontWeight,
    // Without a frame: the caret shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
