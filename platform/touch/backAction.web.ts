const handlers: (() => void)[] = [];

/**
 * A browser only goes back through its history. While there is a handler, a spare entry lies above
 * the router's, so that going back changes nothing but that.
 */
let isOnSpare = Boolean(window.history.state?.isSpare);
let spareOf: unknown = window.history.state?.id;
/**
 * The spare entry is being left because nobody needs it any more, not by the person. The browser takes
 * its time for that, and would go back further if it was asked twice.
 */
let isClearing = false;
let onCleared: (() => void) | undefined;

/** Time for the screen to change, and for the router to add an entry of its own. */
const settleTime = 100;

/** The router's name for its entry; the spare one has the same. */
const routerEntry = (): unknown => window.history.state?.id;

function clear(): void {
  isClearing = true;
  window.history.back();
}

const go = window.history.go.bind(window.history);

/** The router counts its steps back from its own entry, not from the spare one above it. */
window.history.go = (steps = 0) => {
  const isAboveRouter = isOnSpare && !isClearing && steps < 0;
  go(isAboveRouter ? steps - 1 : steps);
};

const replaceState = window.history.replaceState.bind(window.history);

/** The router writes its entry anew when it gets round to it: by then the spare one may lie above it. */
window.history.replaceState = (state, unused, url) => {
  const isSpare =
    window.history.state?.isSpare &&
    (!url || new URL(url, window.location.href).href === window.location.href);
  replaceState(isSpare ? { ...state, isSpare } : state, unused, url);
};

function settle(): void {
  if (isClearing) return;
  // Leading on, the router puts an entry of its own above the spare one, or in its place.
  if (!window.history.state?.isSpare) isOnSpare = false;
  if (handlers.length > 0 && !isOnSpare) {
    spareOf = routerEntry();
    isOnSpare = true;
    window.history.pushState({ ...window.history.state, isSpare: true }, '');
  } else if (handlers.length === 0 && isOnSpare) {
    clear();
  }
}

window.addEventListener(
  'popstate',
  (event) => {
    const isByPerson = !isClearing;
    isClearing = false;
    onCleared?.();
    if (isOnSpare && routerEntry() === spareOf) {
      isOnSpare = false;
      event.stopImmediatePropagation();
      // By now there may be a new handler, which nobody has called for.
      if (isByPerson) handlers.at(-1)?.();
      setTimeout(settle, settleTime);
    } else if (window.history.state?.isSpare) {
      // Left behind by a page that led on to another one: it leads nowhere.
      spareOf = routerEntry();
      isOnSpare = true;
      clear();
    }
  },
  // Before the router hears of it.
  { capture: true },
);

/** Runs the handler in place of the back action; the newest one counts. Returns the function that ends it. */
export function onBackAction(handler: () => void): () => void {
  handlers.push(handler);
  // Together with a page a route may open or close, and the router then moves in the history first.
  setTimeout(settle, settleTime);
  return () => {
    const place = handlers.indexOf(handler);
    if (place >= 0) handlers.splice(place, 1);
    setTimeout(settle, settleTime);
  };
}

/**
 * Forgets all handlers and their entry in the history, so that another page can take this one's place
 * there.
 */
export async function clearBackActions(): Promise<void> {
  handlers.length = 0;
  if (!isOnSpare) return;
  await new Promise<void>((resolve) => {
    onCleared = resolve;
    if (!isClearing) clear();
  });
}
