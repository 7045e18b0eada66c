import { Platform } from 'react-native';

/**
 * The `keyboardDismissMode` of lists: dragging hides the keyboard. Not in browsers, which take any
 * scrolling for a drag, even when a new row or the keyboard causes it.
 */
export const dragDismissal = Platform.OS === 'web' ? 'none' : 'on-drag';
