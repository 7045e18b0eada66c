import { createContext } from 'react';

/** The number of unread messages, as in the tab bar. */
export const UnreadCount = createContext(0);
