import { withDeadline } from '@/base/async';
import type { CallRecord } from '@/contract/calls';
import { REPLACED_CALL_REASON } from '../records/callOutcome';
import { beginCall } from './beginCall';
import { currentCall } from './call';
import type { Call, CallEngine } from './callEngine.types';
import { connectMedia, showConnecting } from './callRoom';
import { closeCall, goodbyeOf } from './closeCall';
import { endOf, remember, writeEnd } from './endCall';
import { failCall, followCall } from './followCall';
import { STILL_CLOSING } from './leftoverCalls';

const closingDeadline = 10_000;

interface AnsweredCall {
  incoming: CallRecord;
  /** A video call can also be taken without showing oneself. */
  withCamera: boolean;
}

/**
 * Takes a call that rings; the one that this phone is in ends for it. Returns whether the call goes
 * on from here. Fails with words for the person, and the call rings on.
 */
export async function answerIncomingCall(
  engine: CallEngine,
  { incoming, withCamera }: AnsweredCall,
): Promise<boolean> {
  const answered = { incoming, withCamera: withCamera && incoming.isVideo };
  const current = currentCall(engine);
  const { callState, switchingIncomingCall } = engine.store.getState();
  if (current?.id === incoming.callId || switchingIncomingCall) return false;
  if (!current) return acceptCall(engine, answered);
  if (callState === 'connecting') {
    throw new Error('The current call is still connecting. Please try again.');
  }
  engine.store.setState({ switchingIncomingCall: true });
  try {
    await replaceCall(current, answered);
    return await acceptCall(engine, answered);
  } finally {
    engine.store.setState({ switchingIncomingCall: false });
  }
}

async function acceptCall(
  engine: CallEngine,
  { incoming, withCamera }: AnsweredCall,
): Promise<boolean> {
  const { server, device, cleared } = engine;
  const { callId, callerOvUserId, fromName, callerAvatar, isVideo } = incoming;
  const me = engine.me();
  if (!me) throw new Error('Connect to answer a call.');
  const call = beginCall(engine, {
    id: callId,
    me,
    role: 'receiver',
    contact: { ovUserId: callerOvUserId, name: fromName, avatar: callerAvatar },
    isVideo,
    wantsCamera: withCamera,
  });
  call.record = incoming;
  try {
    await withDeadline(cleared, closingDeadline, STILL_CLOSING);
    const [isPermitted] = await Promise.all([
      device.requestPermissions(withCamera),
      server.requireRelationship(callerOvUserId, isVideo),
    ]);
    if (!isPermitted) throw new Error('Microphone permission required.');
    if (!(await device.prepareAnswer())) {
      throw new Error('Return to the incoming call screen and answer again.');
    }
    if (call.isOver) return false;
    // The phone opens it while the server is asked. Whether that works shows further below.
    call.room.setMicrophone(true).catch(() => {});
    const record = await server.answerCall(callId, me.ovUserId);
    if (!record) throw new Error('Call is no longer available to answer');
    if (call.isOver) return false;
    call.record = record;
  } catch (error) {
    // Another phone of this person may have the call: nothing is said about it to the server.
    if (call.isOver) return false;
    closeCall(call);
    throw error;
  }
  void device.dismissCall(callId);
  showConnecting(call);
  followCall(call);
  await connectMedia(call).catch((error) => failCall(call, error));
  return !call.isOver;
}

/** Ends the call that this phone is in, but only when the other one can surely be had. */
async function replaceCall(call: Call, { incoming, withCamera }: AnsweredCall): Promise<void> {
  const { device, server } = call.engine;
  await requireWaiting(call, incoming);
  if (!(await device.requestPermissions(withCamera))) {
    throw new Error('Microphone or camera permission is required to answer this call.');
  }
  await requireWaiting(call, incoming);
  if (call.isOver) return;
  const end = endOf(call, REPLACED_CALL_REASON);
  const ended = await writeEnd(call, end, [0, 150]);
  if (!ended) throw new Error('Could not end the current call. Please try answering again.');
  remember(call, end);
  closeCall(call, { goodbye: goodbyeOf(call, REPLACED_CALL_REASON) });
  void server.announceEnd(ended).catch(() => {});
}

async function requireWaiting({ engine, me }: Call, { callId }: CallRecord): Promise<void> {
  const waiting = await engine.server.getCall(callId);
  if (!waiting || !['dialing', 'ringing'].includes(waiting.status)) {
    throw new Error('The incoming call is no longer available.');
  }
  if (waiting.calleeOvUserId !== me.ovUserId) {
    throw new Error('This incoming call belongs to another account.');
  }
  if (Number(waiting.expiresAt) <= engine.clock.now()) {
    throw new Error('The incoming call has expired.');
  }
}
