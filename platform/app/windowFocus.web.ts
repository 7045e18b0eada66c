/** Two windows side by side are two phones in use: only a hidden page counts as away. */
export const onWindowFocusChange = (): (() => void) => () => {};
