import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { spacing, useColors } from '@/ui/theme';
import { MediaTouch } from './MediaTouch';

interface FrameProps {
  message: ChatMessage;
  label: string;
  onPress: () => void;
  /** In points. On narrow phones it gets smaller. */
  size: { width: number; height: number };
  children: ReactNode;
}

/** Holds a picture, which comes closer to the bubble's edges than words do. */
export function Frame({ size: { width, height }, ...touch }: FrameProps) {
  const colors = useColors();
  return (
    <View style={styles.frame}>
      <MediaTouch
        {...touch}
        style={[
          styles.picture,
          { width, aspectRatio: width / height, backgroundColor: colors.bubbleInset },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { marginTop: -2, marginBottom: spacing.tiny, marginHorizontal: -6 },
  picture: { maxWidth: '100%', borderRadius: 13, overflow: 'hidden' },
});
