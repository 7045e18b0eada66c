/*
 * Keeps the browser from scrolling, zooming or selecting text under a drag.
 */
import type { ViewStyle } from 'react-native';

export const ownTouches = { touchAction: 'none', userSelect: 'none' } as ViewStyle;
