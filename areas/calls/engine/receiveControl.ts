/*
 * Turns control messages from the other phones into changes of this call: readiness, invitees,
 * goodbyes, notices and vibration. A message must come on the control topic; it is parsed into
 * fields, and its type picks the handler. Handlers take the sender's identity from the room and
 * only further details, such as an invitee or a mode, from the message. The `readiness` and
 * `goodbyes` that they fill are also used when the view of the room changes.
 */
import { type Fields, fieldsOf, textOf } from '@/base/fields';
import type { RoomPerson } from '@/platform/calls/mediaRoom.types';
import { REPLACED_CALL_MESSAGE, REPLACED_CALL_REASON, refusals } from '../records/callOutcome';
import { show, showNotice, stateOf } from './call';
import type { Call } from './callEngine.types';
import { closeCall } from './closeCall';
import { CONTROL_TOPIC } from './controlMessages';
import { receiveContextEvent, receiveHealth } from './health/peerHealth';
import { markConnected } from './markConnected';
import { forgetInvitee, listInvitee, participantsOf } from './participants/participants';
import { announceReadiness } from './readiness';
import { withOwnName } from './takeView';

/** Trust only `sender`, not the names inside the message. */
type Handler = (call: Call, sender: RoomPerson, message: Fields) => void;

const handlers: Record<string, Handler> = {
  endpoint_preparing(call, { visit }) {
    // Kept by visit, not by identity, so that somebody who returns on a new visit doesn't inherit
    // the old state.
    call.readiness.set(visit, false);
    // The sender may have missed the earlier announcement. The answer is `endpoint_ready`, which
    // asks for no answer itself, so two phones can't keep replying to each other.
    if (call.isReady) announceReadiness(call);
  },
  endpoint_ready(call, { visit }) {
    call.readiness.set(visit, true);
    markConnected(call);
  },
  mute_state(call, _sender, { muted }) {
    if (muted === true) call.engine.device.vibrate([0, 90]);
  },
  video_upgrade_offer(call) {
    show(call, { isVideoOffered: true });
    call.engine.device.vibrate([0, 90, 70, 120]);
    call.engine.device.playKeyTone('5');
  },
  video_upgrade_response(call, { name }, { mode }) {
    // Between two people, both know who is meant.
    const other = stateOf(call).callParticipants.length > 1 ? name : 'Other party';
    showNotice(call, mode === 'join' ? `${other} joined video` : `${other} is viewing your video`);
  },
  participant_invited(call, { identity, name }, message) {
    const isNumberHidden = message.roRa === true;
    const inviteeUid = textOf(message.inviteeUid);
    const invitee = call.engine.nameOf(inviteeUid, textOf(message.inviteeName)) || 'another person';
    // An empty id or this person's own is not listed. If the number is empty here, one that is
    // already known for the invitee stays.
    listInvitee(call, {
      ovUserId: inviteeUid,
      name: invitee,
      status: 'invited',
      phone: isNumberHidden ? '' : textOf(message.inviteePhone),
      isNumberHidden,
      inviterUid: identity,
    });
    showNotice(call, `${name} is adding ${invitee}${isNumberHidden ? ' · RoRa' : ''}…`);
    call.engine.device.vibrate([0, 70]);
  },
  /** Nobody has come. */
  invitation_ended(call, _sender, message) {
    const inviteeUid = textOf(message.inviteeUid);
    const invitee = call.engine.nameOf(inviteeUid, textOf(message.inviteeName));
    forgetInvitee(call, inviteeUid);
    const refusal = refusals.get(textOf(message.outcome));
    // An outcome without an entry in `refusals` takes the invitee off the list silently.
    if (refusal) showNotice(call, `${invitee || 'The invited person'} ${refusal}`);
  },
  participant_joined(call, { identity, name }, message) {
    const isNumberHidden = message.roRa === true;
    const phone = isNumberHidden ? '' : textOf(message.participantPhone);
    // Listed as invited even though they have joined: `participantsOf` turns that into joined once
    // the room shows them, and takes the number from this entry. It replaces the inviter's entry
    // and has no `inviterUid`, so it stays when the inviter leaves.
    listInvitee(call, { ovUserId: identity, name, status: 'invited', phone, isNumberHidden });
    showNotice(call, `${name} joined the call${isNumberHidden ? ' · RoRa protected' : ''}`);
  },
  participant_left(call, { identity, name }) {
    // Has to be known before the person vanishes from the room, or `takeView` takes the departure
    // for a lost line.
    call.goodbyes.add(identity);
    // Whom they have called doesn't ring any more.
    for (const { ovUserId, status, inviterUid } of participantsOf(stateOf(call))) {
      // People who are in the room have the status joined here, so they stay even if the one who
      // called them leaves.
      if (status === 'invited' && inviterUid === identity) forgetInvitee(call, ovUserId);
    }
    showNotice(call, `${name} left the call`);
  },
  health_update: receiveHealth,
  call_context_event: receiveContextEvent,
  /** Only a notice. The call ends with its record. */
  call_ending(call, { identity }, { reason }) {
    call.goodbyes.add(identity);
    if (reason === 'user_ended') showNotice(call, 'The other person ended the call.');
    if (reason === REPLACED_CALL_REASON) showNotice(call, REPLACED_CALL_MESSAGE);
  },
  conference_end(call, sender) {
    // Only the caller in the record can end the call for everyone. Without a record, no sender
    // matches.
    if (sender.identity !== call.record?.callerOvUserId) return;
    void closeCall(call, { shown: { as: 'ended', reason: 'Call ended', for: 1200 } });
  },
};

/** Ignores messages that it can't read. */
export function receiveControl(call: Call, topic: string, text: string, sender: RoomPerson): void {
  if (call.isOver || topic !== CONTROL_TOPIC) return;
  const message = readMessage(text);
  const type = String(message.type);
  // Looks at own keys only, so that a type such as "toString" doesn't find a function that every
  // object inherits.
  if (Object.hasOwn(handlers, type)) handlers[type]?.(call, withOwnName(call, sender), message);
}

function readMessage(text: string): Fields {
  try {
    return fieldsOf(JSON.parse(text));
  } catch {
    // Without fields, the type becomes the text "undefined", which has no handler, so the message
    // is dropped.
    return {};
  }
}
