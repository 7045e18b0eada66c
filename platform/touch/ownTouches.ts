import type { ViewStyle } from 'react-native';

/** For what a finger draws on or drags in: a browser would scroll the page with it. */
export const ownTouches: ViewStyle = {};
