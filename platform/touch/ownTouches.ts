import type { ViewStyle } from 'react-native';

/** For areas to draw or drag in: browsers would scroll the page instead. */
export const ownTouches: ViewStyle = {};
