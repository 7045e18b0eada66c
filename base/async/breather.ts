const maxBlocking = 12;

/**
 * For long work that would block the screen. Await the returned function between steps: it
 * regularly lets the screen draw and react.
 */
export function breather(): () => Promise<void> {
  let began = performance.now();
  return async () => {
    if (performance.now() - began < maxBlocking) return;
    await new Promise((resolve) => setTimeout(resolve));
    began = performance.now();
  };
}
