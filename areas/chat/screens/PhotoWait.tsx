import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useIsSlow } from './useIsSlow';

interface PhotoWaitProps {
  isLoading: boolean;
  /** It loads with a tap. */
  isBroken: boolean;
}

/** In the place of a photo that isn't there yet. */
export function PhotoWait({ isLoading, isBroken }: PhotoWaitProps) {
  const isSlow = useIsSlow();
  const sign = isLoading ? (
    <Spinner color="bubbleNote" />
  ) : (
    <Icon name="image-outline" color="bubbleNote" />
  );
  return (
    <View style={styles.wait}>
      {(isSlow || isBroken) && sign}
      {isBroken && (
        <Text variant="caption" color="bubbleNote">
          Tap to load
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
});
