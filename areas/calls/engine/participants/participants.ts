import { later, show, stateOf } from '../call';
import type { Call, CallEngineState, CallParticipant } from '../callEngine.types';

type People = Pick<CallEngineState, 'callParticipants' | 'callInvitees'>;

/** Everyone else in the call, and those who may still join. */
export function participantsOf({ callParticipants, callInvitees }: People): CallParticipant[] {
  const inviteeOf = (id: string) => callInvitees.find(({ ovUserId }) => ovUserId === id);
  const joined = callParticipants.map(({ identity, name }): CallParticipant => {
    const unknown = { phone: '', isNumberHidden: false };
    return { ...unknown, ...inviteeOf(identity), ovUserId: identity, name, status: 'joined' };
  });
  const isWaiting = ({ ovUserId }: CallParticipant) =>
    !callParticipants.some(({ identity }) => identity === ovUserId);
  return [...joined, ...callInvitees.filter(isWaiting)];
}

export const participantLimit = (isVideoCall: boolean): number => (isVideoCall ? 6 : 12);

/** "3/12(A)" for three people in an audio call, including this one. */
export function capacityLabel(state: People & Pick<CallEngineState, 'isVideoCall'>): string {
  // Most members of a group don't answer.
  const others = participantsOf(state).filter(({ status }) => status !== 'notified');
  const kind = state.isVideoCall ? 'V' : 'A';
  return `${1 + others.length}/${participantLimit(state.isVideoCall)}(${kind})`;
}

/** By then, the invitation has stopped ringing, also if its inviter is gone. */
const longestRinging = 60_000;

/** Lists somebody who was called into the call. */
export function listInvitee(call: Call, invitee: CallParticipant): void {
  const { ovUserId } = invitee;
  if (!ovUserId || ovUserId === call.me.ovUserId) return;
  const known = stateOf(call).callInvitees.find((one) => one.ovUserId === ovUserId);
  const others = stateOf(call).callInvitees.filter((one) => one !== known);
  // The inviter knows the number, but the invitee's phone may not send it.
  const listed = { ...invitee, phone: invitee.phone || (known?.phone ?? '') };
  show(call, { callInvitees: [...others, listed] });
  later(call, longestRinging, () => {
    const { callParticipants, callInvitees } = stateOf(call);
    const hasJoined = callParticipants.some(({ identity }) => identity === ovUserId);
    // They may have been called again.
    if (!hasJoined && callInvitees.includes(listed)) forgetInvitee(call, ovUserId);
  });
}

export function forgetInvitee(call: Call, userId: string): void {
  const { callInvitees } = stateOf(call);
  if (!callInvitees.some(({ ovUserId }) => ovUserId === userId)) return;
  show(call, { callInvitees: callInvitees.filter(({ ovUserId }) => ovUserId !== userId) });
}
