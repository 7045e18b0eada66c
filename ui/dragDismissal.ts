import { Platform } from 'react-native';

/**
 * The `keyboardDismissMode` of lists: dragging them puts the keyboard away. Browsers would take any
 * scrolling for a drag, also what a new row or the keyboard itself causes.
 */
export const dragDismissal = Platform.OS === 'web' ? 'none' : 'on-drag';
