import type { ViewStyle } from 'react-native';

import { darkColors, sizes, spacing } from '@/ui/theme';

/** Also for screens that hide the bar and put it back. */
export const orvantaTabBarStyle = (bottomInset = 0): ViewStyle => ({
  backgroundColor: darkColors.bar,
  borderTopWidth: 1,
  borderTopColor: 'rgba(100,255,218,0.08)',
  height: sizes.tabBar + bottomInset,
  paddingBottom: bottomInset,
  paddingTop: spacing.tiny,
  paddingHorizontal: spacing.tiny,
  elevation: 10,
});
