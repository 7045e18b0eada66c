/*
 * Draws one message of a seclusion discussion with its time beneath the text. Whether it is the
 * user's own decides the side, the colour and which corner is tightened.
 */
import { StyleSheet, View } from 'react-native';

import { formatTime } from '@/base/dates';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import type { ShownMessage } from '../../seclusion/openSeclusion';

export function SeclusionBubble({ message: { text, ts, isOwn } }: { message: ShownMessage }) {
  const colors = useColors();
  const time = formatTime(ts);
  return (
    <View
      style={[
        styles.bubble,
        isOwn
          ? [styles.own, { backgroundColor: colors.ownBubble }]
          : [styles.other, { backgroundColor: colors.bubble }],
      ]}
    >
      <Text selectable>{text}</Text>
      <Text variant="caption" color="bubbleNote" style={styles.time}>
        {time}
      </Text>
    </View>
  );
}

/**
 * Replaces the bubble's general radius at one bottom corner, the right one for own messages and
 * the left one for others, on the side the bubble is aligned to.
 */
const corner = 6;

const styles = StyleSheet.create({
  bubble: {
    maxWidth: '82%',
    paddingHorizontal: spacing.snug,
    paddingVertical: spacing.small,
    borderRadius: radii.bubble,
  },
  own: { alignSelf: 'flex-end', borderBottomRightRadius: corner },
  other: { alignSelf: 'flex-start', borderBottomLeftRadius: corner },
  time: { alignSelf: 'flex-end' },
});
