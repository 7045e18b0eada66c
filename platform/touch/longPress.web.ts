/**
 * Call it when a long press opens something under the finger: browsers would treat the lifted
 * finger as a press on it.
 */
export function ignoreLiftedFinger(): void {
  const press = new AbortController();
  const { signal } = press;
  window.addEventListener('touchend', (event) => event.preventDefault(), {
    signal,
    passive: false,
  });
  // With a mouse no finger lifts: the next press counts.
  window.addEventListener('pointerdown', () => press.abort(), { signal, capture: true });
}
