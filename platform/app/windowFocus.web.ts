/** Does nothing: with two windows side by side, both count as in use. */
export const onWindowFocusChange = (): (() => void) => () => {};
