/*
 * Wraps a View in the theme's surface colour, padding and rounded corners.
 */
import { StyleSheet, View, type ViewProps } from 'react-native';

import { radii, spacing, useColors } from './theme';

export function Card({ style, ...others }: ViewProps) {
  const colors = useColors();
  // The caller's style comes last and wins over the card's own values.
  return <View style={[styles.card, { backgroundColor: colors.surface }, style]} {...others} />;
}

const styles = StyleSheet.create({
  card: { padding: spacing.medium, borderRadius: radii.large },
});
