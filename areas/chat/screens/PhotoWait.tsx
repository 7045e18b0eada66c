import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useIsSlow } from './useIsSlow';

interface PhotoWaitProps {
  isLoading: boolean;
  /** The photo hasn't loaded. A tap tries again. */
  isBroken: boolean;
  /** The photo can't be loaded any more. */
  isGone: boolean;
}

/** In the place of a photo that isn't there yet. */
export function PhotoWait({ isLoading, isBroken, isGone }: PhotoWaitProps) {
  const isSlow = useIsSlow();
  const sign = isLoading ? (
    <Spinner color="bubbleNote" />
  ) : (
    <Icon name="image-outline" color="bubbleNote" />
  );
  return (
    <View style={styles.wait}>
      {(isSlow || isBroken || isGone) && sign}
      {(isBroken || isGone) && (
        <Text variant="caption" color="bubbleNote" style={styles.words}>
          {isGone ? 'No longer available' : 'Tap to load'}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  wait: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.tiny,
    pointerEvents: 'none',
  },
  words: { textAlign: 'center' },
});
