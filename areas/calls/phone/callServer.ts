/*
 * Gives the call engine its server: who may be called, the call records, group members, presence,
 * room tokens and pushes to the other phones. Records are the basis, and pushes only speed up what
 * the phones also learn from them, so a failed push is logged and the call goes on. Most entries
 * of callServer lead straight to the repository of calls. The checks, the filter of members and
 * the choice of who gets a push are made here.
 */
import { getPresence } from '@/areas/account/profiles/presenceRecords';
import { listGroupMembers } from '@/areas/groups/members';
import {
  getRelationshipPolicy,
  type RelationshipPolicy,
} from '@/areas/people/relationships/relationshipService';
import { announceCall, announceCallEnd, type CallRecord } from '@/contract/calls';
import { ask } from '@/server/ask';
import { withSecondTry } from '@/server/secondTry';
import { watchRows } from '@/server/watchRows';
import type { CallServer, End } from '../engine/callEngine.types';
import { type CallPerson, denormalizeCall } from '../records/callRecord';
import {
  answerActiveCall,
  createActiveCall,
  enterGroupCall,
  getActiveCall,
  getLiveCallForUser,
  listPlacedCalls,
  terminateCall,
  transitionActiveCall,
} from '../records/callsRepository';
import { getRoomToken } from './roomTokens';

const refusals: Record<string, string> = {
  counterpart_no_longer_on_orvanta: 'This Orvanta identity is no longer active.',
  relationship_disconnected:
    'This contact relationship is disconnected. A new Contact Request is required before calling can resume.',
  relationship_terminated:
    'This relationship has been terminated. A new Contact Request is required before calling can resume.',
  temporarily_unavailable: 'This contact is temporarily unavailable.',
  no_active_relationship: 'There is no active Orvanta contact relationship for this call.',
};

/**
 * The reason counts before the error, and an empty reason gives way to it. A code that isn't in
 * the table gets the general sentence, so the person never reads a bare code.
 */
export const relationshipCallError = ({ reason, error }: RelationshipPolicy): string =>
  refusals[reason || error] ?? 'This Orvanta relationship is not currently available for calling.';

/**
 * Resolves with nothing if the call is allowed, and otherwise throws an error whose message can be
 * shown to the person.
 */
async function requireRelationship(userId: string, isVideo: boolean): Promise<void> {
  const capability = isVideo ? 'video_call' : 'audio_call';
  const policy = await withSecondTry(() => getRelationshipPolicy(userId, capability));
  // Each kind of call has its own permission: with canAudioCall true and canVideoCall false, a
  // video call is refused and an audio call goes through.
  const isAllowed = isVideo ? policy.canVideoCall : policy.canAudioCall;
  if (!policy.ok || !isAllowed) throw new Error(relationshipCallError(policy));
}

/**
 * A member without a status counts as active. Any other status than "active" leaves the person out
 * of the call.
 */
async function getGroupMembers(groupId: string): Promise<CallPerson[]> {
  const members = await listGroupMembers(groupId);
  return members
    .filter(({ member_status }) => (member_status ?? 'active') === 'active')
    .map(({ user_id, display_name }) => ({ ovUserId: user_id, name: display_name }));
}

/** Follows the call records that match the filter. */
export const watchCalls = (
  filter: string,
  onChange: (call: CallRecord) => void,
  onGap?: () => void,
): End =>
  watchRows({
    name: 'calls',
    tables: { ov_calls: filter },
    onChange: (event, row) => {
      // A deleted record says nothing about the state of a call, so it isn't passed on.
      if (event !== 'DELETE') onChange(denormalizeCall(row));
    },
    onGap,
  });

/** A failed push isn't fatal: the other phone also follows the records. */
const warn = (error: unknown) => console.warn('[OrvantaPush] failed:', error);

/**
 * Waits for the push but doesn't fail with it. Several values go out under two names, such as the
 * called person as toUid and calleeOvUserId.
 */
async function tellOfCall(call: CallRecord): Promise<void> {
  const { callId, callerOvUserId, calleeOvUserId, callerAvatar, isVideo } = call;
  await ask(announceCall, {
    toUid: calleeOvUserId,
    calleeOvUserId,
    callId,
    callerId: callerOvUserId,
    callerOvUserId,
    callerName: call.fromName,
    callerAvatar,
    fromAvatar: callerAvatar,
    isVideo,
  }).catch(warn);
}

/** The called person may have other phones, which ring on if this one answers or declines. */
export async function tellOfEnd(call: CallRecord): Promise<void> {
  const { callId, callerOvUserId, calleeOvUserId, status, terminatedBy } = call;
  const hasHungUp = status === 'ended' && terminatedBy === 'receiver';
  // If A calls B and B hangs up, the status is "ended" by "receiver", and A is told. In all other
  // cases B is told: when A ends the call, or when one of B's phones has answered and the others
  // must fall silent.
  const toUid = hasHungUp ? callerOvUserId : calleeOvUserId;
  // A call without a reason for its end was picked up, which is also a reason to stop ringing.
  const reason = call.terminationReason || 'answered';
  await ask(announceCallEnd, { toUid, calleeOvUserId: toUid, callId, reason }).catch(warn);
}

export const callServer: CallServer = {
  requireRelationship,
  getPresence,
  getLiveCall: getLiveCallForUser,
  getGroupMembers,
  createCall: createActiveCall,
  getCall: getActiveCall,
  getPlacedCalls: listPlacedCalls,
  watchCall: (callId, onChange) => watchCalls(`call_id=eq.${callId}`, onChange),
  answerCall: answerActiveCall,
  enterGroupCall,
  confirmConnected: (callId) => transitionActiveCall(callId, 'connected'),
  terminateCall,
  getRoomToken,
  announceCall: tellOfCall,
  announceEnd: tellOfEnd,
};
