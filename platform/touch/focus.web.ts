interface Opener {
  element: Element | null;
  /** What had opened the page, sheet or menu that the element belongs to. */
  before: Opener | null;
}

let latest: Opener | null = null;

/**
 * Remembers what has the focus while something opens above it. Returns the function that gives the
 * focus back, or leads it to what came before where the element is gone; a focus that has found a
 * new place stays there.
 */
export function rememberFocus(): () => void {
  const opener: Opener = { element: document.activeElement, before: latest };
  latest = opener;
  return () => {
    if (latest === opener) latest = null;
    // By then what was open is gone.
    setTimeout(() => {
      if (document.activeElement !== document.body) return;
      let target: Opener | null = opener;
      while (target && !target.element?.isConnected) target = target.before;
      // Scrolling would shift a page that reaches beyond its edges.
      if (target?.element instanceof HTMLElement) target.element.focus({ preventScroll: true });
    });
  };
}
