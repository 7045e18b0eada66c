/**
 * Call it when a long press has opened something under the finger: browsers would take the lifted
 * finger for a press on that.
 */
export function ignoreLiftedFinger(): void {
  const press = new AbortController();
  const { signal } = press;
  window.addEventListener('touchend', (event) => event.preventDefault(), {
    signal,
    passive: false,
  });
  // After a mouse's long press no finger lifts: the next touch is a press of its own.
  window.addEventListener('pointerdown', () => press.abort(), { signal, capture: true });
}
