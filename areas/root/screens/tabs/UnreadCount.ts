import { createContext } from 'react';

/** The messages that wait to be read, as the tab bar counts them: one number for the whole app. */
export const UnreadCount = createContext(0);
