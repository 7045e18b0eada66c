import type { CallRecord } from '@/contract/calls';
import { REPLACED_CALL_REASON } from '../records/callOutcome';
import { callerOf } from '../records/callRecord';
import type { CallEnd } from '../records/callsRepository';
import { beginCall } from './beginCall';
import { currentCall, log, show } from './call';
import { endOf, endsOf, remember, settle } from './callEnds';
import type { Call, CallEngine } from './callEngine.types';
import { connectMedia, showConnecting } from './callRoom';
import { closeCall, goodbyeOf, whenCleared } from './closeCall';
import { failCall, followCall } from './followCall';
import { leaveWhenAlone } from './participants/leaveWhenAlone';

/** Why a call can't be answered, with a title of its own. */
export class AnswerProblem extends Error {
  constructor(
    readonly title: string,
    message: string,
  ) {
    super(message);
  }
}

interface AnsweredCall {
  incoming: CallRecord;
  /** A video call can also be answered without the camera. */
  withCamera: boolean;
}

/**
 * Answers a ringing call, after ending the current one. Returns false if the call ended meanwhile.
 * If it throws, the message is meant for people and the call keeps ringing.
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

/** Otherwise the caller would wait for a phone that doesn't know of it. */
const unheardAnswer: CallEnd = {
  status: 'ended',
  reason: 'failed',
  by: 'receiver',
  onlyIf: 'answeredHere',
};

async function acceptCall(
  engine: CallEngine,
  { incoming, withCamera }: AnsweredCall,
): Promise<boolean> {
  const { server, device } = engine;
  const { callId, callerOvUserId, groupId, isVideo } = incoming;
  const me = engine.me();
  if (!me) throw new Error('Connect to answer a call.');
  const call = beginCall(engine, {
    id: callId,
    me,
    role: 'receiver',
    contact: callerOf(incoming),
    isVideo,
    wantsCamera: withCamera,
  });
  call.record = incoming;
  log(call, 'accept_call', { isVideo, withCamera });
  try {
    await whenCleared(engine);
    const [isPermitted] = await Promise.all([
      device.requestPermissions(withCamera),
      // Members of a group can call each other there without being contacts.
      !groupId && server.requireRelationship(callerOvUserId, isVideo),
    ]);
    if (!isPermitted) {
      throw new AnswerProblem('Permission denied', 'Microphone permission required.');
    }
    if (!(await device.prepareAnswer())) {
      const advice = 'Return to the incoming call screen and answer again.';
      throw new AnswerProblem('Call screen is opening', advice);
    }
    if (call.isOver) return false;
    // Opening it takes a while, so it starts early. `connectMedia` handles failures.
    call.room.setMicrophone(true).catch(() => {});
    const record = await server.answerCall(callId, me.ovUserId);
    if (!record) throw new AnswerProblem('Call failed', 'Call is no longer available to answer');
    void server.announceEnd(record);
    if (call.isOver) return false;
    call.record = record;
  } catch (error) {
    if (call.isOver) return false;
    log(call, 'accept_call_failed', { error: String(error) });
    // The call rings on, or another phone of this person has answered. Or only the answer's answer was lost.
    void closeCall(call, { end: error instanceof AnswerProblem ? undefined : unheardAnswer });
    throw error;
  }
  void device.dismissCall(callId);
  if (call.record.invitedBy) leaveWhenAlone(call);
  return enterAnswered(call);
}

/** Brings this phone into the room of a call that the server has as answered. */
export async function enterAnswered(call: Call): Promise<boolean> {
  showConnecting(call);
  followCall(call);
  await connectMedia(call).catch((error) => failCall(call, error));
  show(call, { answeringCall: false });
  return !call.isOver;
}

/** Ends the current call, after checking that the waiting one can still be answered. */
async function replaceCall(call: Call, { incoming, withCamera }: AnsweredCall): Promise<void> {
  const { device } = call.engine;
  await requireWaiting(call, incoming);
  if (!(await device.requestPermissions(withCamera))) {
    throw new Error('Microphone or camera permission is required to answer this call.');
  }
  await requireWaiting(call, incoming);
  if (call.isOver) return;
  const ends = endsOf(call, endOf(call, REPLACED_CALL_REASON));
  if (!(await settle(call.engine, call.id, ends))) {
    throw new Error('Could not end the current call. Please try answering again.');
  }
  remember(call, ends);
  void closeCall(call, { goodbye: goodbyeOf(call, REPLACED_CALL_REASON) });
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
