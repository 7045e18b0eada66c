/*
 * Shows a bar and a percentage for a message whose file is being sent. It follows the shared store
 * of uploads by message id and vanishes when the entry does.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { ChatMessage } from '@/areas/messages/records';
import { Text } from '@/ui/Text';
import { useColors } from '@/ui/theme';
import { uploads } from '../../../sending/uploads';

/**
 * In percent, for the bar alone. At a progress of 0.03 the bar is 8% wide, while the text and the
 * screen reader still say 3%.
 */
const leastShown = 8;

/** How much of the message's file has gone out, while it does. */
export function UploadLine({ message }: { message: ChatMessage }) {
  const colors = useColors();
  const progress = useStore(uploads, (all) => all.get(message.id)?.progress);
  // Compared with undefined, because a progress of 0 is an upload that has begun and must show.
  if (progress === undefined) return null;
  const percent = Math.round(progress * 100);
  return (
    <View
      role="progressbar"
      aria-label="Uploading"
      aria-valuenow={percent}
      aria-valuemin={0}
      aria-valuemax={100}
      style={styles.upload}
    >
      <View style={[styles.track, { backgroundColor: colors.bubbleInset }]}>
        <View
          style={[
            styles.done,
            { width: `${Math.max(leastShown, percent)}%`, backgroundColor: colors.accent },
          ]}
        />
      </View>
      <Text variant="caption" color="bubbleNote">
        Uploading… {percent}%
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  upload: { alignSelf: 'stretch', gap: 6, marginTop: 10 },
  track: { height: 3, borderRadius: 2, overflow: 'hidden' },
  done: { height: 3, borderRadius: 2 },
});
