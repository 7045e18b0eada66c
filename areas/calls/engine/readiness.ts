import type { Call } from './callEngine.types';
import { sendCallControl } from './controlMessages';

/** Tells the others in a call of several people that this person has joined. */
export function announceJoining(call: Call): void {
  const { record, me } = call;
  if (!record?.groupId && !record?.invitedBy) return;
  // Only the inviter can allow that the others see the number.
  const showsNumber = record.invitedBy !== '' && !record.isNumberHidden;
  void sendCallControl(call, 'participant_joined', {
    participantUid: me.ovUserId,
    participantName: me.name,
    inviterUid: record.invitedBy,
    roRa: record.isNumberHidden,
    ...(showsNumber && me.phone && { participantPhone: me.phone }),
  });
}

/** Tells the other phones whether this one has joined with its microphone. */
export function announceReadiness(call: Call): void {
  const type = call.isReady ? 'endpoint_ready' : 'endpoint_preparing';
  void sendCallControl(call, type, { cameraWanted: call.wantsCamera });
}
