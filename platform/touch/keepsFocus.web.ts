/**
 * Spread it on buttons that change the text being written. In browsers a pressed button would take
 * the focus from the field, and close the keyboard.
 */
export const keepsFocus: object = {
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
};
