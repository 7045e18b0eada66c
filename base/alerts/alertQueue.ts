import { type AlertButton, type AlertRequest, setBrovikAlertPresenter } from './alertBus';

/** Kept outside of the queue: the next host continues with these. */
const waiting: AlertRequest[] = [];

export interface AlertQueue {
  /** Closes the alert, shows the next one and runs the button's action. */
  close(request: AlertRequest, button: AlertButton | undefined): void;
  stop(): void;
}

/** Shows one alert at a time, in order. */
export function openAlertQueue(show: (request: AlertRequest | null) => void): AlertQueue {
  let shown: AlertRequest | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function change(request: AlertRequest | null) {
    shown = request;
    show(request);
  }

  function showNext() {
    // The button's action may already have shown another alert.
    if (shown) return;
    const next = waiting.shift();
    if (next) change(next);
  }

  showNext();
  const unregister = setBrovikAlertPresenter((request) => {
    if (shown || waiting.length > 0) waiting.push(request);
    else change(request);
  });

  return {
    close(request, button) {
      // A second quick press must not answer the next alert.
      if (request !== shown) return;
      change(null);
      // Let the closed card disappear first.
      timer = setTimeout(showNext, 0);
      button?.onPress?.();
    },
    stop() {
      clearTimeout(timer);
      unregister();
    },
  };
}
