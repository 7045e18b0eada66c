/**
 * Spread over buttons that act on what is being written: browsers take the focus, and with it the
 * keyboard, away from the field when a button is pressed.
 */
export const keepsFocus: object = {
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
};
