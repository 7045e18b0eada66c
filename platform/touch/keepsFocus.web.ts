/**
 * Spread over buttons that act on what is being written, or over a whole toolbar: browsers take the
 * focus, and with it the keyboard, away from the field when something else is pressed.
 */
export const keepsFocus: object = {
  onMouseDown(event: MouseEvent) {
    const isField = event.target instanceof Element && event.target.closest('input, textarea');
    if (!isField) event.preventDefault();
  },
};
