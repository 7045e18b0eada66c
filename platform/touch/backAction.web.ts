const handlers: (() => void)[] = [];

/**
 * Browsers can only go back through their history. While there is a handler, a spare entry is added
 * on top of the router's, so that going back changes nothing else.
 */
let isOnSpare = false;
let spareOf: unknown;
/**
 * True while this code removes the spare entry. The browser does so asynchronously, and would go
 * back too far if asked twice.
 */
let isClearing = false;

/** Gives the router time to add its own entry. */
const settleDelay = 100;

/** The id of the router's entry, which the spare one copies. */
const routerEntry = (): unknown => window.history.state?.id;

function clear(): void {
  isClearing = true;
  window.history.back();
}

function updateSpare(): void {
  if (isClearing) return;
  // After a navigation the router's new entry is on top of the spare one, or has replaced it.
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
    if (isOnSpare && routerEntry() === spareOf) {
      isOnSpare = false;
      event.stopImmediatePropagation();
      // Not when removed by this code: a new handler may exist by now.
      if (isByPerson) handlers.at(-1)?.();
      setTimeout(updateSpare, settleDelay);
    } else if (window.history.state?.isSpare) {
      // A spare entry left behind by an earlier page: skip it.
      spareOf = routerEntry();
      isOnSpare = true;
      clear();
    }
  },
  // Before the router's own listener.
  { capture: true },
);

/** Replaces the back action; the newest handler wins. Returns the function that removes it. */
export function onBackAction(handler: () => void): () => void {
  handlers.push(handler);
  updateSpare();
  // Again later: the router's entry may follow after this.
  setTimeout(updateSpare, settleDelay);
  return () => {
    handlers.splice(handlers.indexOf(handler), 1);
    setTimeout(updateSpare, settleDelay);
  };
}
