import { createContext } from 'react';

/**
 * Whether what lies beneath can be seen. Hidden sections stay alive, but nobody needs to know there
 * who is online.
 */
export const IsShown = createContext(true);
