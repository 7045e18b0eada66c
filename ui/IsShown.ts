import { createContext, useContext } from 'react';

/**
 * Whether what lies beneath can be seen. Hidden screens and sections stay alive, but nobody needs to
 * know there who is online.
 */
export const IsShown = createContext(true);

/** Whether the person sees this place: its screen is the open one, and it isn't a hidden part of it. */
export const useIsSeen = (): boolean => useContext(IsShown);
