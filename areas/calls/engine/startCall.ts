import type { CallRecord } from '@/contract/calls';
import { clearCallDiagEvents } from '../diagnostics/callDiagnostics';
import type { CallPerson } from '../records/callRecord';
import { CallGlareCollisionError } from '../records/callsRepository';
import { beginCall } from './beginCall';
import { currentCall, log } from './call';
import type { Call, CallEngine } from './callEngine.types';
import { joinRoom } from './callRoom';
import { closeCall, whenCleared } from './closeCall';
import { endUnanswered, followCall } from './followCall';
import { IN_PROGRESS, requireFree, requireReachable } from './leftoverCalls';
import { openCamera } from './ownMedia';
import { isTurnedDown, storeCall } from './storeCall';

interface WantedCall {
  contact: CallPerson;
  isVideo: boolean;
}

/**
 * Calls a contact. Returns false if the call ended before it rang, or if the contact was calling at
 * the same moment. If it throws, the message is meant for people.
 */
export async function startCall(
  engine: CallEngine,
  { contact, isVideo }: WantedCall,
): Promise<boolean> {
  const { server, device, clock } = engine;
  const me = engine.me();
  if (!me) throw new Error('Connect to make a call.');
  if (!contact.ovUserId) throw new Error('This contact does not have an Orvanta calling identity.');
  if (currentCall(engine)) throw new Error(IN_PROGRESS);
  const id = `call_${clock.now()}_${me.ovUserId}_${contact.ovUserId}`;
  const call = beginCall(engine, {
    id,
    me,
    role: 'caller',
    contact,
    isVideo,
    wantsCamera: isVideo,
  });
  clearCallDiagEvents();
  log(call, 'start_call', { isVideo });
  // Before any request, so that people hear it at once.
  device.startRingback();
  try {
    await whenCleared(engine);
    if (call.isOver) return false;
    if (!(await device.requestPermissions(isVideo))) {
      void closeCall(call);
      device.alert('Permission denied', 'Microphone permission required.');
      return false;
    }
    if (call.isOver) return false;
    call.record = await createCall(call, isVideo);
    log(call, 'upsert_call_success');
  } catch (error) {
    return giveUp(call, error);
  }
  if (call.isOver) return false;
  followCall(call);
  endUnanswered(call, call.record);
  void joinEarly(call);
  await server.announceCall(call.record);
  return !call.isOver;
}

/** Asks for nothing before, so that the other phone rings at once: the server refuses what may not be. */
async function createCall(call: Call, isVideo: boolean): Promise<CallRecord> {
  const { id: callId, me: caller, contact: callee, engine } = call;
  const create = () => storeCall(call, { callId, caller, callee, isVideo });
  try {
    return await create();
  } catch (error) {
    if (!isTurnedDown(error) || call.isOver) throw error;
    await Promise.all([
      engine.server.requireRelationship(callee.ovUserId, isVideo),
      requireFree(call),
      requireReachable(call),
    ]);
    if (call.isOver) throw error;
    return create();
  }
}

/** Joins the room before the answer, to save time. After the answer, failed steps are repeated. */
async function joinEarly(call: Call): Promise<void> {
  try {
    await Promise.all([joinRoom(call), openCamera(call)]);
  } catch (error) {
    if (!call.isOver) console.warn('[LiveKitCall] the room is joined after the answer:', error);
  }
}

function giveUp(call: Call, error: unknown): boolean {
  const isCancelled = call.isOver;
  void closeCall(call);
  if (isCancelled) return false;
  if (error instanceof CallGlareCollisionError) {
    const { winningCall } = error;
    if (winningCall.callerOvUserId === call.contact.ovUserId) {
      log(call, 'cross_call_glare_lost', { winner: winningCall.callId });
      call.engine.ring(winningCall);
      return false;
    }
  }
  log(call, 'start_call_failed', { error: String(error) });
  console.warn('[LiveKitCall] startCall error:', error);
  throw error;
}
