import { isFields } from '@/base/fields';
import { onAppPhaseChange } from '@/platform/app/appState';
import { callService } from '@/platform/calls/callService';
import type { End } from '../engine/callEngine.types';
import { callPlace } from './callLayer';

const interval = 500;

/** Asks for all layers whether the phone is locked. Returns the function that ends this. */
export function followLock(): End {
  // Browsers, and builds without the service, have no lock screen that calls could cover.
  if (!callService?.getCallPresentationState) {
    callPlace.setState({ lock: 'unlocked' });
    return () => {};
  }
  let isOver = false;
  const ask = async () => {
    // Without an answer, the last one counts.
    const answer = await callService?.getCallPresentationState?.().catch(() => null);
    if (isOver || !isFields(answer)) return;
    callPlace.setState({ lock: answer.locked === true ? 'locked' : 'unlocked' });
  };
  void ask();
  const timer = setInterval(() => void ask(), interval);
  const stopListening = onAppPhaseChange(() => void ask());
  return () => {
    isOver = true;
    clearInterval(timer);
    stopListening();
    callPlace.setState({ lock: 'unknown' });
  };
}
