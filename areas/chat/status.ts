import { isActiveMember } from '@/areas/groups/openGroup';
import { type ContactPresence, partedLabel } from '@/areas/people/presence/contactPresence';
import type { ChatConversation, ChatSession, ChatState } from './chat.types';

type Membership = Pick<ChatState, 'membershipChecked' | 'membershipState'>;

export const mayParticipate = ({ isGroup }: ChatSession, state: Membership): boolean =>
  !isGroup || isActiveMember(state);

/** True only once the server has said so, not while the membership is unknown. */
export const membershipLost = ({ isGroup }: ChatSession, state: Membership): boolean =>
  isGroup && state.membershipChecked && state.membershipState !== null && !isActiveMember(state);

/** Whether `ParticipationCard` replaces the composer. */
export const composerLocked = (chat: ChatSession, state: Membership): boolean =>
  !mayParticipate(chat, state);

const lockTexts: Record<string, string> = {
  left: 'You left this group.',
  removed: 'You were removed from this group.',
  declined: 'You declined this group invitation.',
  expired: 'Your group invitation expired.',
  stranger:
    'This conversation comes from a backup. Somebody in the group has to invite you before you can write here.',
};

export function participationLockText({ isGroup }: ChatSession, state: Membership): string {
  if (!isGroup) return '';
  if (state.membershipState?.group_active === false) return 'This group has been deleted.';
  const text = lockTexts[state.membershipState?.member_status ?? ''];
  return text ?? 'You are no longer a participant in this group.';
}

/** A map, not an object: the status comes from another phone and may be "constructor". */
const labelByStatus = new Map([
  ['online', 'Online'],
  ['away', 'Away'],
  ['ringing', 'Calling'],
  ['calling', 'Calling'],
  ['connecting', 'Calling'],
  ['in_audio_call', 'On another call'],
  ['in_video_call', 'On another call'],
  ['busy', 'On another call'],
]);

/** The status below the name in a direct chat; "" in groups and while it is unknown. */
export function headerStatusLabel(
  { isGroup }: ChatSession,
  presence: ContactPresence | null,
  isInOwnCall = false,
): string {
  if (isGroup || !presence) return '';
  if (isInOwnCall) return 'On a call with you';
  const status = labelByStatus.get(presence.status.toLowerCase()) ?? 'Offline';
  return partedLabel(presence) || status;
}

/** A staff console's chat, which shows its official number instead of a phone number. */
export function isOfficialChannel(conversation: ChatConversation): boolean {
  if (conversation.isGroup) return false;
  if (conversation.isOfficialVuz === true) return true;
  const { authority, vuz, phone, conversationMetadata: metadata } = conversation;
  const number = vuz || metadata?.vuz || phone;
  return (
    String(authority || metadata?.authority || '').toLowerCase() === 'command_center' &&
    String(number ?? '').trim() !== ''
  );
}
