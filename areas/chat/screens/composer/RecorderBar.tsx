/*
 * Shows a running voice note and lets it be cancelled or sent. Elapsed time, loudness levels and
 * the ending text come from the recording's own meter store, so each tick redraws this bar without
 * going through the chat's store. The bin button hands the chat to `cancelVoiceNote`, the send
 * button to `stopVoiceNote`; the bar keeps no state of its own.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { IconButton } from '@/ui/IconButton';
import { SendButton } from '@/ui/SendButton';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import type { VoiceRecording } from '../../chat.types';
import { formatNoteDuration } from '../../media/attachment';
import { cancelVoiceNote, stopVoiceNote } from '../../media/voiceNote';
import { useChatScreen } from '../chatContext';

/** Replaces the composer while a voice note is recorded. */
export function RecorderBar({ recording }: { recording: VoiceRecording }) {
  const colors = useColors();
  const { chat, scrollToLatest } = useChatScreen();
  // Once `ending` holds a text, that text takes the place of the level bars and the red dot goes,
  // while the time and both buttons stay.
  const { elapsed, levels, ending } = useStore(recording.meter);
  return (
    <View style={[styles.bar, { backgroundColor: colors.raised }]}>
      <IconButton
        icon="trash-outline"
        label="Cancel audio note"
        size={20}
        onPress={() => cancelVoiceNote(chat)}
      />
      {!ending && <View style={[styles.dot, { backgroundColor: colors.danger }]} />}
      <Text variant="label" accessibilityRole="timer" style={styles.time}>
        {formatNoteDuration(elapsed)}
      </Text>
      {ending ? (
        <Text variant="note" color="mutedText" style={styles.ended}>
          {ending}
        </Text>
      ) : (
        <View style={styles.levels}>
          {levels.map((level, index) => (
            <View
              key={index}
              style={[
                styles.level,
                { backgroundColor: colors.accent },
                { height: Math.round(5 + level * 25), opacity: 0.45 + level * 0.55 },
              ]}
            />
          ))}
        </View>
      )}
      <SendButton
        label="Send audio note"
        onPress={() => {
          // The list is scrolled first and the promise is not awaited, so the tap answers at once
          // however long stopping takes.
          scrollToLatest();
          void stopVoiceNote(chat);
        }}
      />
    </View>
  );
}

/**
 * The row of levels is 30 high because a level of 1 draws a bar of 5 + 25 = 30; a level of 0 still
 * leaves a stub of 5.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: 56,
    paddingLeft: spacing.tiny,
    paddingRight: spacing.small,
    borderRadius: 22,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
  time: { minWidth: 34, fontVariant: ['tabular-nums'] },
  levels: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: 30,
    overflow: 'hidden',
  },
  level: { width: 3, borderRadius: 2 },
  ended: { flex: 1 },
});
