/**
 * Spread it on buttons that change the text being written. On phones, buttons never take the focus.
 */
export const keepsFocus: object = {};
