/** Phones find back by themselves to what had the focus. */
export const rememberFocus = () => () => {};
