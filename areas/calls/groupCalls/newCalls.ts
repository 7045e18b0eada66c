/*
 * Builds the ids, room names and metadata that tie the calls of one room together. A group room's
 * first call has the room's name as its id; other members' calls and invitations get ids that
 * begin with their room or parent and name it as parent_call_id. Time is passed in, so equal
 * arguments give equal results.
 */
import type { Fields } from '@/base/fields';
import type { CallPerson } from '../records/callRecord';

/** Old versions of the app look for either spelling. */
const inBothSpellings = (fields: Fields): Fields =>
  Object.fromEntries(
    Object.entries(fields).flatMap(([name, value]) => [
      [name, value],
      [name.replace(/_(.)/g, (_, letter: string) => letter.toUpperCase()), value],
    ]),
  );

/** A part of a call's id. */
const shortened = (id: string, length: number) => id.replace(/[^\w-]/g, '').slice(0, length);

/** The server lets members who aren't contacts call each other only in rooms with such a name. */
export const groupRoomName = (groupId: string, now: number): string =>
  `groupcall_${shortened(groupId, 28)}_${now}`;

export const memberCallId = (roomName: string, memberId: string): string =>
  `${roomName}__member__${shortened(memberId, 24)}`;

/**
 * The time sets repeated invitations of the same person apart; memberCallId has none and stays the
 * same within a room.
 */
export const invitationId = (parentCallId: string, inviteeId: string, now: number): string =>
  `${parentCallId}__invite__${shortened(inviteeId, 24)}__${now}`;

/**
 * The room's first call has callId equal to roomName and gets no parent_call_id, so it does not
 * name itself as its parent.
 */
export const groupCallMetadata = (
  { ovUserId, name }: CallPerson,
  roomName: string,
  callId: string,
  participantLimit: number,
): Fields =>
  inBothSpellings({
    group_call: true,
    group_id: ovUserId,
    group_name: name,
    group_call_session_id: roomName,
    participant_limit: participantLimit,
    ...(callId !== roomName && { parent_call_id: roomName }),
  });

/**
 * The last two fields are written out because inBothSpellings converts underscores, and "rora" has
 * none.
 */
export const invitationMetadata = (
  parentCallId: string,
  inviterId: string,
  isNumberHidden: boolean,
): Fields => ({
  ...inBothSpellings({
    parent_call_id: parentCallId,
    conference_invite: true,
    invited_by: inviterId,
    number_visibility: isNumberHidden ? 'inviter_only' : 'conference',
  }),
  rora: isNumberHidden,
  roRa: isNumberHidden,
});
