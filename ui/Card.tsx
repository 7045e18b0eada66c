import { StyleSheet, View, type ViewProps } from 'react-native';

import { radii, spacing, useColors } from './theme';

interface CardProps extends ViewProps {
  /** Off for rows with their own padding (`inset`). */
  padded?: boolean;
}

export function Card({ padded = true, style, ...others }: CardProps) {
  const colors = useColors();
  return (
    <View
      style={[
        styles.card,
        padded ? styles.padded : styles.cut,
        { backgroundColor: colors.surface },
        style,
      ]}
      {...others}
    />
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: radii.large },
  padded: { padding: spacing.medium },
  // Keeps a pressed row within the round corners.
  cut: { overflow: 'hidden' },
});
