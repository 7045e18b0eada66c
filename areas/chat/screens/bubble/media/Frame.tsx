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

/**
 * Holds a picture, which comes closer to the bubble's edges than words do. Words below may be wider than it: it
 * then lies in the middle.
 */
export function Frame({ size: { width, height }, ...touch }: FrameProps) {
  const colors = useColors();
  return (
    <View style={[styles.frame, { backgroundColor: colors.bubbleInset }]}>
      <MediaTouch {...touch} style={[styles.picture, { width, aspectRatio: width / height }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    alignItems: 'center',
    marginTop: -2,
    marginBottom: spacing.tiny,
    marginHorizontal: -6,
    borderRadius: 13,
    overflow: 'hidden',
  },
  picture: { maxWidth: '100%' },
});
