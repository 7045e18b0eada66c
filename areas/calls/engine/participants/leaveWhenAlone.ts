/*
 * Checks a call once a second and ends it after ten seconds in which this phone was ready and
 * stably connected, yet nobody else had joined or was still invited.
 */
import { repeatedly, stateOf } from '../call';
import type { Call } from '../callEngine.types';
import { endCall } from '../endCall';
import { participantsOf } from './participants';

const checkInterval = 1000;
const longestAlone = 10_000;

/** Ends a call whose record doesn't tell when the others have left. */
export function leaveWhenAlone(call: Call): void {
  const { clock } = call.engine;
  let companyAt = clock.now();
  repeatedly(call, checkInterval, () => {
    const isAlone =
      call.isReady &&
      stateOf(call).networkStatus === 'stable' &&
      participantsOf(stateOf(call)).length === 0;
    // An unstable network or a listed invitee restarts the ten seconds, so short lonely spells
    // don't add up.
    if (!isAlone) companyAt = clock.now();
    else if (clock.now() - companyAt >= longestAlone) {
      void endCall(call.engine, { message: 'Everyone else has left the call.' });
    }
  });
}
