/*
 * Draws an accent-coloured pill with an icon and a label that floats above other content. It fades
 * when pressed, as a filled `Button` does.
 */
import { StyleSheet } from 'react-native';

import { Icon, type IconName } from './Icon';
import { Text } from './Text';
import { Touchable } from './Touchable';
import { elevation, radii, sizes, spacing, useColors } from './theme';

interface FloatingButtonProps {
  icon: IconName;
  label: string;
  onPress: () => void;
}

/** A list's main action, over its lower right corner. Leave 88 points free at the list's end. */
export function FloatingButton({ icon, label, onPress }: FloatingButtonProps) {
  const colors = useColors();
  return (
    <Touchable
      feedback="fade"
      onPress={onPress}
      style={[styles.button, { backgroundColor: colors.accent }]}
    >
      <Icon name={icon} size={22} color="onAccent" />
      <Text variant="strong" color="onAccent">
        {label}
      </Text>
    </Touchable>
  );
}

/**
 * The absolute position counts from the parent's edges, so the button belongs beside the scrolling
 * list, not inside it, where it would scroll away. It takes no room in the layout, hence the free
 * space the list's end needs.
 */
const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: spacing.medium,
    bottom: spacing.medium,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: sizes.button,
    paddingLeft: 18,
    paddingRight: spacing.gutter,
    borderRadius: radii.round,
    boxShadow: elevation.floating,
  },
});
