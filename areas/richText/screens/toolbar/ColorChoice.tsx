/*
 * Draws one colour as a swatch to press, with an accent frame and a tick while it is the active
 * one.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, useColors } from '@/ui/theme';
import { wordsOn } from '../document/legibleColor';

interface ColorChoiceProps {
  color: string;
  label: string;
  isActive: boolean;
  onPress: () => void;
}

/** A colour to choose. */
export function ColorChoice({ color, label, isActive, onPress }: ColorChoiceProps) {
  const colors = useColors();
  // Offers white for the tick and sees whether wordsOn gives it back. The match is exact, spelling
  // included; with another answer the tick is drawn in #132033.
  const isDark = wordsOn(color, '#FFFFFF') === '#FFFFFF';
  return (
    <Touchable
      feedback="fade"
      accessibilityLabel={label}
      accessibilityState={{ selected: isActive }}
      aria-pressed={isActive}
      onPress={onPress}
      style={[styles.frame, { borderColor: isActive ? colors.accent : 'transparent' }]}
    >
      <View style={[styles.color, { backgroundColor: color, borderColor: colors.outline }]}>
        {isActive && (
          <Icon name="checkmark" size={18} style={{ color: isDark ? '#FFFFFF' : '#132033' }} />
        )}
      </View>
    </Touchable>
  );
}

/**
 * The frame keeps its border of 2 at all times, transparent while inactive, so becoming active
 * doesn't shift the swatch.
 */
const styles = StyleSheet.create({
  frame: {
    width: sizes.touch,
    height: sizes.touch,
    padding: 3,
    borderWidth: 2,
    borderRadius: radii.medium,
  },
  color: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: radii.tile,
  },
});
