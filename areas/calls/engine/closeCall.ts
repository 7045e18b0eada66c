import { idleState, show } from './call';
import type { Call, CallEngine, CallEngineState } from './callEngine.types';
import { CONTROL_TOPIC, controlMessage } from './controlMessages';

interface Closing {
  /** How the end shows, and for how many milliseconds. Without it, nothing does. */
  shown?: { as: 'ended' | 'declined'; reason?: string; for: number };
  /** Tells the others in the room why this phone goes. */
  goodbye?: string;
}

/** The one way in which a call ends on this phone. From here on it can't disturb another one. */
export function closeCall(call: Call, { shown, goodbye }: Closing = {}): void {
  if (call.isOver) return;
  call.isOver = true;
  const { engine } = call;
  for (const end of call.ends) end();
  engine.device.stopRingback();
  const ended: Partial<CallEngineState> = {
    endedAt: engine.clock.now(),
    localVideoTrack: null,
    callParticipants: [],
    participantNotice: null,
  };
  if (shown) {
    show(call, { ...ended, callState: shown.as, declineReason: shown.reason ?? '' });
    engine.clock.after(shown.for, () => rest(call));
  } else rest(call);
  holdNextCall(engine, leaveRoom(call, goodbye));
}

/** The next call, of either side, waits until this is done. */
export function holdNextCall(engine: CallEngine, work: Promise<unknown>): void {
  engine.cleared = Promise.allSettled([engine.cleared, work]);
}

function rest(call: Call): void {
  show(call, idleState);
  if (call.engine.call === call) call.engine.call = null;
}

async function leaveRoom(call: Call, goodbye?: string): Promise<void> {
  const { device } = call.engine;
  try {
    await call.room.leave(goodbye ? { topic: CONTROL_TOPIC, text: goodbye } : undefined);
  } catch (error) {
    console.warn('[LiveKitCall] disconnect failed:', error);
  }
  await device.closeAudio().catch((error) => {
    console.warn('[LiveKitCall] call audio stays open:', error);
  });
}

/** What the others hear when a person of this phone ends the call. */
export const goodbyeOf = (call: Call, reason: string): string =>
  controlMessage(call, 'call_ending', {
    reason,
    participantUid: call.me.ovUserId,
    participantName: call.me.name,
  });
