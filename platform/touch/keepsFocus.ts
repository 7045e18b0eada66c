/** Spread over buttons that act on what is being written. On phones a button never takes the focus. */
export const keepsFocus: object = {};
