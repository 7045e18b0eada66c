/*
 * Brings one more person into a connected call by placing a separate call into the same room. All
 * checks come first, so a refusal leaves nothing stored. placeCall then stores and announces the
 * invitation, followPlacedCalls watches for its outcome, and a control message tells the people
 * already in the call.
 */
import { currentCall, roomNameOf, showNotice, stateOf } from '../engine/call';
import type { CallEngine } from '../engine/callEngine.types';
import { sendCallControl } from '../engine/controlMessages';
import { participantLimit, participantsOf } from '../engine/participants/participants';
import type { CallPerson } from '../records/callRecord';
import { invitationId, invitationMetadata } from './newCalls';
import { followPlacedCalls, placeCall } from './placedCalls';

interface InvitationOptions {
  /** Hides the invitee's number from everyone but the inviter. */
  roRa?: boolean;
}

/** Adds a person to the connected call. If it throws, the message is meant for people. */
export async function inviteParticipant(
  engine: CallEngine,
  person: CallPerson,
  { roRa = true }: InvitationOptions = {},
): Promise<void> {
  const call = currentCall(engine);
  if (!call || stateOf(call).callState !== 'connected') {
    throw new Error('Call must be connected before adding a person.');
  }
  const { me } = call;
  const { isVideoCall } = stateOf(call);
  const { ovUserId, name = ovUserId, phone } = person;
  if (!ovUserId) throw new Error('This contact has no Orvanta identity.');
  if (ovUserId === me.ovUserId) throw new Error('You cannot add yourself to the call.');
  const others = participantsOf(stateOf(call));
  // Somebody who is listed but hasn't joined may be invited again.
  const known = others.find((other) => other.ovUserId === ovUserId);
  if (known?.status === 'joined') throw new Error('This person is already in the call.');
  const limit = participantLimit(isVideoCall);
  // People still being invited count as well. With a limit of 6, four others leave room for one
  // more (1 + 4), while five do not (1 + 5). Whoever is listed already takes no new place.
  if (!known && 1 + others.length >= limit) {
    const kind = isVideoCall ? 'Video' : 'Audio';
    throw new Error(`${kind} calls support up to ${limit} participants.`);
  }
  await engine.server.requireRelationship(ovUserId, isVideoCall);
  const room = roomNameOf(call);
  const callId = invitationId(room, ovUserId, engine.clock.now());
  const metadata = invitationMetadata(room, me.ovUserId, roRa);
  // Must be read before placeCall, which adds to call.placed. One poll follows all placed calls,
  // so later invitations must not start another.
  const isFirst = call.placed.size === 0;
  await placeCall(
    call,
    { callId, callee: person, metadata },
    { status: 'invited', isNumberHidden: roRa },
  );
  if (call.isOver) return;
  if (isFirst) followPlacedCalls(call);
  void sendCallControl(call, 'participant_invited', {
    inviteeUid: ovUserId,
    inviteeName: name,
    inviterName: me.name,
    inviterUid: me.ovUserId,
    childCallId: callId,
    roRa,
    ...(!roRa && phone && { inviteePhone: phone }),
  });
  showNotice(call, `Adding ${name}…`);
}
