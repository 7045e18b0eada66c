import { isInForeground, onReturnToForeground } from '@/platform/app/appState';
import { pictureInPicture } from '@/platform/calls/pictureInPicture';
import type { End } from '../engine/callEngine.types';
import { callPlace } from './callLayer';

/**
 * Follows whether the app is in the system's small window. `onReturn` runs when the person is back in
 * the whole app. Returns the function that ends this.
 */
export function followWindow(onReturn: () => void): End {
  let eventCount = 0;
  let wasInside = false;

  function take(isInWindow: boolean): void {
    callPlace.setState({ isInWindow });
    if (isInWindow) {
      wasInside = true;
    } else if (wasInside && isInForeground()) {
      // Otherwise the person has closed the window, and returns later.
      wasInside = false;
      onReturn();
    }
  }

  async function ask(): Promise<void> {
    const askedAt = eventCount;
    const answer = await pictureInPicture.isAppInside().catch(() => undefined);
    // An event in the meantime is newer than the answer.
    if (answer !== undefined && eventCount === askedAt) take(answer);
  }

  const ends = [
    pictureInPicture.onChange((isInside) => {
      eventCount++;
      take(isInside);
    }),
    onReturnToForeground(() => void ask()),
    // Outdates the last question.
    () => eventCount++,
  ];
  void ask();
  return () => {
    for (const end of ends) end();
  };
}
