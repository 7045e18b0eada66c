/*
 * Draws a sound as a row with a play button, bars that fill up as it plays, and buttons for the
 * larger player and the speed. The row holds no state: it reads the chat's voice store, and
 * presses go back to that store's owner. Playing, pausing and progress are looked up by message
 * id, while the speed is one value for all rows.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { ChatMessage } from '@/areas/messages/records';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { spacing, useColors } from '@/ui/theme';
import { useChatScreen } from '../../chatContext';
import { MediaTouch } from './MediaTouch';

const barCount = 18;
/**
 * A fixed pattern, not the sound's real loudness: the first bars are 6, 13, 20 and 9 high. As 7
 * and 18 share no divisor, all 18 bars differ. The highest is 23, which fits into the row's 26.
 */
const heightOfBar = (index: number) => 6 + ((7 * index) % 18);

/** A voice note or another sound, which plays here. */
export function BubbleVoice({ message }: { message: ChatMessage }) {
  const colors = useColors();
  const { chat, previewMedia } = useChatScreen();
  const { id, duration } = message;
  // Each value has its own selector with a plain result, so progress in one sound does not redraw
  // the rows of the others.
  const isPlaying = useStore(chat.voice.store, (state) => state.playingVoiceId === id);
  const isPaused = useStore(chat.voice.store, (state) => state.pausedVoiceId === id);
  const speed = useStore(chat.voice.store, (state) => state.voiceSpeed);
  // A sound that has not been played has no entry yet and counts as 0.
  const progress = useStore(chat.voice.store, (state) => state.voiceProgress[id] ?? 0);
  // Playing is asked first and would win if both ids named this message.
  const action = isPlaying ? 'Pause' : isPaused ? 'Resume' : 'Play';
  // The count of filled bars is rounded up: a progress of 0.01 already fills one, 0.5 fills nine,
  // and 1 fills all 18. The expand and speed buttons lie beside the pressable part, not in it, so
  // they do not start the sound. changeSpeed is handed over as a bare function and must work
  // without its object as `this`.
  return (
    <View style={styles.voice}>
      <MediaTouch
        message={message}
        label={`${action} voice note`}
        onPress={() => void chat.voice.toggle(message)}
        style={styles.control}
      >
        <View style={[styles.sign, { backgroundColor: colors.accent }]}>
          <Icon name={isPlaying ? 'pause' : 'play'} size={18} color="onAccent" />
        </View>
        <View>
          <Text variant="label">Voice note</Text>
          <View style={styles.wave}>
            {Array.from({ length: barCount }, (_, index) => (
              <View
                key={index}
                style={[
                  styles.bar,
                  { height: heightOfBar(index) },
                  index < Math.ceil(progress * barCount)
                    ? { backgroundColor: colors.accent }
                    : { backgroundColor: colors.bubbleNote, opacity: 0.45 },
                ]}
              />
            ))}
          </View>
          <Text variant="caption" color="bubbleNote">
            {duration ? `${Math.round(duration / 1000)}s` : 'audio'} · {speed}x
          </Text>
        </View>
      </MediaTouch>
      <View style={styles.buttons}>
        <IconButton
          icon="expand"
          label="Open audio player"
          size={16}
          color="bubbleNote"
          onPress={() => previewMedia(message)}
          style={styles.button}
        />
        <Touchable
          accessibilityLabel={`Speed ${speed}x`}
          hitSlop={{ top: 4, bottom: 4 }}
          onPress={chat.voice.changeSpeed}
          style={[styles.button, styles.speed]}
        >
          <Text variant="caption" maxFontSizeMultiplier={1.2} style={styles.strong}>
            {speed}x
          </Text>
        </Touchable>
      </View>
    </View>
  );
}

/**
 * The speed button is 36 high; its hit slop of 4 above and below brings the touch area to 44.
 */
const styles = StyleSheet.create({
  voice: { flexDirection: 'row', alignItems: 'center', gap: spacing.small, minWidth: 180 },
  control: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    paddingVertical: 2,
    borderRadius: 12,
  },
  sign: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
  },
  wave: { flexDirection: 'row', alignItems: 'center', gap: 3, height: 26 },
  bar: { width: 3, borderRadius: 2 },
  buttons: { marginRight: -6 },
  button: { width: 40, height: 36 },
  speed: { alignItems: 'center', justifyContent: 'center', borderRadius: 18 },
  strong: { fontWeight: '500' },
});
