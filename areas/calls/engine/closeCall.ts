import { lateText } from '@/base/alerts/userFacingError';
import { withDeadline } from '@/base/async';
import type { CallEnd } from '../records/callsRepository';
import { idleState, show, stateOf } from './call';
import { endsOf, remember, settle } from './callEnds';
import type { Call, CallEngine, CallEngineState } from './callEngine.types';
import { CONTROL_TOPIC, controlMessage } from './controlMessages';

const cleanupTimeout = 10_000;

interface Closing {
  /** What the screen shows, and for how many milliseconds. Without it, the screen closes at once. */
  shown?: { as: 'ended' | 'declined'; reason?: string; for: number };
  /** A message to the others in the room. */
  goodbye?: string;
  /** How its record ends. Without it, that has ended already, or may go on without this phone. */
  end?: CallEnd;
}

/**
 * Ends the call, first on this phone, then on the server. All ways to end a call lead here. Returns whether the
 * server has confirmed it.
 */
export async function closeCall(
  call: Call,
  { shown, goodbye, end }: Closing = {},
): Promise<boolean> {
  if (call.isOver) return false;
  const { engine } = call;
  const ends = endsOf(call, end);
  remember(call, ends);
  call.isOver = true;
  for (const end of call.ends) end();
  engine.device.stopRingback();
  const ended: Partial<CallEngineState> = {
    endedAt: engine.clock.now(),
    localVideoTrack: null,
    isScreenSharing: false,
    callParticipants: [],
    callInvitees: [],
    participantNotice: null,
  };
  if (shown) {
    show(call, { ...ended, callState: shown.as, declineReason: shown.reason ?? '' });
    engine.clock.after(shown.for, () => rest(call));
  } else rest(call);
  holdNextCall(engine, leaveRoom(call, goodbye));
  if (!call.record && !call.placed.size) return true;
  const settling = settle(engine, call.id, ends);
  holdNextCall(engine, settling);
  return settling;
}

/** Closes the screen of a call that is over before its time. */
export function dismissEndedCall({ call }: CallEngine): void {
  if (call?.isOver) rest(call);
}

/** Starting or answering the next call waits for this work. */
export function holdNextCall(engine: CallEngine, work: Promise<unknown>): void {
  engine.cleared = Promise.allSettled([engine.cleared, work]);
}

/** Earlier calls must have left their rooms and released the microphone. */
export const whenCleared = ({ cleared }: CallEngine): Promise<unknown> =>
  withDeadline(cleared, cleanupTimeout, lateText);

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

/** Tells the other phones that this person leaves. The call of two people ends with that. */
export function goodbyeOf(call: Call, reason: string): string {
  const hasMore = call.contact.isGroup || stateOf(call).callParticipants.length > 1;
  return controlMessage(call, hasMore ? 'participant_left' : 'call_ending', {
    reason,
    participantUid: call.me.ovUserId,
    participantName: call.me.name,
  });
}
