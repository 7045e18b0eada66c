import { type AlertButton, type AlertRequest, setBrovikAlertPresenter } from './alertBus';

/** Outlives the host: whoever shows alerts next goes on with these. */
const waiting: AlertRequest[] = [];

export interface AlertQueue {
  /** Takes the alert off the screen, brings the next one, and does what the button is for. */
  close(request: AlertRequest, button: AlertButton | undefined): void;
  stop(): void;
}

/** Lets one alert at a time through to `show`, in the order in which they were raised. */
export function openAlertQueue(show: (request: AlertRequest | null) => void): AlertQueue {
  let shown: AlertRequest | null = null;
  /** While a closed card leaves the screen. Another one would take over its place, and a second tap. */
  let leaving: ReturnType<typeof setTimeout> | undefined;

  function change(request: AlertRequest | null) {
    shown = request;
    show(request);
  }

  function showNext() {
    leaving = undefined;
    const next = waiting.shift();
    if (next) change(next);
  }

  showNext();
  const unregister = setBrovikAlertPresenter((request) => {
    if (shown || leaving || waiting.length > 0) waiting.push(request);
    else change(request);
  });

  return {
    close(request, button) {
      // The second of two quick presses must not answer the next alert.
      if (request !== shown) return;
      change(null);
      leaving = setTimeout(showNext, 0);
      button?.onPress?.();
    },
    stop() {
      clearTimeout(leaving);
      unregister();
    },
  };
}
