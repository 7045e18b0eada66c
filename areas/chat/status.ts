import type { ContactPresence } from '@/areas/people/presence/contactPresence';
import type { ChatConversation, ChatSession, ChatState } from './chat.types';

type Membership = Pick<ChatState, 'membershipChecked' | 'membershipState'>;

const isActiveMember = ({ membershipState }: Membership): boolean =>
  membershipState?.member_status === 'active' && membershipState.group_active !== false;

export const mayParticipate = ({ isGroup }: ChatSession, state: Membership): boolean =>
  !isGroup || (state.membershipChecked && isActiveMember(state));

/** The group is known to be over for this person, unlike one that hasn't been asked about. */
export const membershipLost = ({ isGroup }: ChatSession, state: Membership): boolean =>
  isGroup && state.membershipChecked && state.membershipState !== null && !isActiveMember(state);

/** A card takes the composer's place. */
export const composerLocked = (chat: ChatSession, state: Membership): boolean =>
  !mayParticipate(chat, state);

const lockTexts: Record<string, string> = {
  left: 'You left this group.',
  removed: 'You were removed from this group.',
  declined: 'You declined this group invitation.',
  expired: 'Your group invitation expired.',
};

export function participationLockText({ isGroup }: ChatSession, state: Membership): string {
  if (!isGroup) return '';
  if (state.membershipState?.group_active === false) return 'This group has been deleted.';
  const text = lockTexts[state.membershipState?.member_status ?? ''];
  return text ?? 'You are no longer a participant in this group.';
}

const labelByLifecycle: Record<string, string> = {
  disconnected: 'Disconnected',
  terminated: 'Terminated',
  not_connected: 'Not connected',
};

/** A map, as the word comes from the other person's phone and may be "constructor". */
const labelByStatus = new Map([
  ['no_longer_on_orvanta', 'No longer on Orvanta'],
  ['online', 'Online'],
  ['away', 'Away'],
  ['ringing', 'Calling'],
  ['calling', 'Calling'],
  ['connecting', 'Calling'],
  ['in_audio_call', 'On another call'],
  ['in_video_call', 'On another call'],
  ['busy', 'On another call'],
]);

/** The line below the name in a direct chat; "" in a group, and until something is known. */
export function headerStatusLabel(
  { isGroup }: ChatSession,
  presence: ContactPresence | null,
): string {
  if (isGroup || !presence) return '';
  const ended = labelByLifecycle[presence.lifecycleStatus ?? ''];
  return ended ?? labelByStatus.get(presence.status.toLowerCase()) ?? 'Offline';
}

/** A chat of the staff console's, which shows its number in the place of a person's. */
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
