import type { CallRecord } from '@/contract/calls';
import { clearCallDiagEvents } from '../diagnostics/callDiagnostics';
import { enterAnswered } from '../engine/answerCall';
import { beginCall } from '../engine/beginCall';
import { currentCall, log, show, showNotice, stateOf } from '../engine/call';
import { prepareForLoss, settle } from '../engine/callEnds';
import type { Call, CallEngine } from '../engine/callEngine.types';
import { connectMedia } from '../engine/callRoom';
import { closeCall, whenCleared } from '../engine/closeCall';
import { IN_PROGRESS, requireFree } from '../engine/leftoverCalls';
import { leaveWhenAlone } from '../engine/participants/leaveWhenAlone';
import { participantLimit } from '../engine/participants/participants';
import type { CallPerson } from '../records/callRecord';
import { groupCallMetadata, groupRoomName, memberCallId } from './newCalls';
import { followPlacedCalls, placeCall } from './placedCalls';

interface WantedGroupCall {
  group: CallPerson;
  isVideo: boolean;
}

/**
 * Calls all members of a group into one room. The host is there from the start, and connected as soon
 * as somebody joins. If the group is in a call already, this phone joins that, and rings nobody. Returns
 * false if the person gives up meanwhile. If it throws, the message is meant for people.
 */
export async function startGroupCall(
  engine: CallEngine,
  { group, isVideo }: WantedGroupCall,
): Promise<boolean> {
  const { server, device, clock } = engine;
  const me = engine.me();
  if (!me) throw new Error('Connect to make a call.');
  if (!group.ovUserId) throw new Error('Group calling authority is unavailable.');
  if (currentCall(engine)) throw new Error(IN_PROGRESS);
  const call = beginCall(engine, {
    id: groupRoomName(group.ovUserId, clock.now()),
    me,
    role: 'caller',
    contact: { ...group, isGroup: true },
    isVideo,
    wantsCamera: isVideo,
  });
  clearCallDiagEvents();
  log(call, 'start_group_call', { isVideo });
  device.startRingback();
  try {
    await whenCleared(engine);
    const [members] = await Promise.all([
      server.getGroupMembers(group.ovUserId),
      requireFree(call),
    ]);
    if (call.isOver) return false;
    if (!(await device.requestPermissions(isVideo))) {
      const missing = isVideo ? 'Microphone and camera permission are' : 'Microphone permission is';
      throw new Error(`${missing} required.`);
    }
    const running = await enterRunningCall(call);
    if (running) return await joinRunningCall(call, running);
    await callMembers(call, members);
    if (call.isOver) return false;
    show(call, { callState: 'ringing' });
    showNotice(call, `${group.name} group call started`);
    await connectMedia(call);
  } catch (error) {
    if (call.isOver) return false;
    log(call, 'start_call_failed', { error: String(error) });
    void closeCall(call, { end: { status: 'ended', reason: 'startup_failed', by: 'caller' } });
    throw error;
  }
  return !call.isOver;
}

async function enterRunningCall({ engine, me, contact }: Call): Promise<CallRecord | null> {
  const { server } = engine;
  try {
    return await server.enterGroupCall(contact.ovUserId);
  } catch (error) {
    // Perhaps only the answer was lost.
    const entered = await server.getLiveCall(me.ovUserId).catch(() => null);
    if (entered?.groupId !== contact.ovUserId) throw error;
    return entered;
  }
}

/** Continues as a member who has answered the host. */
async function joinRunningCall(call: Call, running: CallRecord): Promise<boolean> {
  const { engine, me, wantsCamera } = call;
  const { callId } = running;
  if (call.isOver) {
    const end = { status: 'ended', reason: 'user_ended_connecting', by: 'receiver' } as const;
    await settle(engine, callId, [{ ...end, callId, endedAt: engine.clock.now() }]);
    return false;
  }
  void closeCall(call);
  const joined = beginCall(engine, {
    id: callId,
    me,
    role: 'receiver',
    contact: call.contact,
    isVideo: running.isVideo,
    wantsCamera: wantsCamera && running.isVideo,
  });
  joined.record = running;
  // The host may have hung up at this moment, without knowing of this phone.
  leaveWhenAlone(joined);
  await engine.cleared;
  return !joined.isOver && enterAnswered(joined);
}

async function callMembers(call: Call, members: CallPerson[]): Promise<void> {
  const others = members.filter(({ ovUserId }) => ovUserId !== call.me.ovUserId);
  let refusal = new Error('There are no other active members available for this group call.');
  // The first call opens the room. It may take several attempts, as members can block the host.
  while (!call.placed.size && !call.isOver) {
    const member = others.shift();
    if (!member) throw refusal;
    await callMember(call, member, call.id).catch((error) => (refusal = error));
  }
  if (call.isOver) return;
  await Promise.allSettled(
    others.map((member) => callMember(call, member, memberCallId(call.id, member.ovUserId))),
  );
  if (call.isOver) return;
  prepareForLoss(call);
  followPlacedCalls(call);
}

function callMember(call: Call, callee: CallPerson, callId: string): Promise<void> {
  const limit = participantLimit(stateOf(call).isVideoCall);
  const metadata = groupCallMetadata(call.contact, call.id, callId, limit);
  return placeCall(
    call,
    { callId, callee, metadata },
    { status: 'notified', isNumberHidden: false },
  );
}
