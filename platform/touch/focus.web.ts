interface Opener {
  element: Element | null;
  /** The opener of the page, sheet or menu that contains the element. */
  before: Opener | null;
}

let latest: Opener | null = null;

/**
 * Call it when something opens. The returned function restores the focus, or moves it to an earlier
 * opener if the element is gone. A focus that has moved elsewhere stays.
 */
export function rememberFocus(): () => void {
  const opener: Opener = { element: document.activeElement, before: latest };
  latest = opener;
  return () => {
    if (latest === opener) latest = null;
    // After the closing element was removed.
    setTimeout(() => {
      if (document.activeElement !== document.body) return;
      let target: Opener | null = opener;
      while (target && !target.element?.isConnected) target = target.before;
      if (target?.element instanceof HTMLElement) target.element.focus();
    });
  };
}
