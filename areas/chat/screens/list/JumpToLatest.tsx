import { StyleSheet } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Touchable } from '@/ui/Touchable';
import { elevation, radii, sizes, spacing, useColors } from '@/ui/theme';

export function JumpToLatest({ onPress }: { onPress: () => void }) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityLabel="Jump to the latest message"
      onPress={onPress}
      style={[styles.button, { backgroundColor: colors.raised }]}
    >
      <Icon name="chevron-down" size={22} color="softText" />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: spacing.medium,
    bottom: spacing.snug,
    width: sizes.touch,
    height: sizes.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.round,
    boxShadow: elevation.floating,
  },
});
