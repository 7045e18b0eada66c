/*
 * Shows the platform's activity indicator in a colour named by its key in the theme.
 */
import { ActivityIndicator } from 'react-native';

import { type Colors, useColors } from './theme';

interface SpinnerProps {
  size?: number;
  color?: keyof Colors;
}

export function Spinner({ size = 26, color = 'accent' }: SpinnerProps) {
  const colors = useColors();
  return <ActivityIndicator size={size} color={colors[color]} />;
}
