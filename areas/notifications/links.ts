/*
 * Carries out two kinds of app links: actions on a chat, and the choice made for an incoming call.
 * Each handler reads its parameters from the link's text and returns silently if the prefix or the
 * id doesn't fit. What a screen needs is left in the inbox first, and handleNotificationNavigation
 * then opens that screen.
 */
import { inbox } from '@/navigation/inbox';
import { ORVANTA_LINK_SCHEME } from '@/navigation/linkScheme';
import { useAppStore } from '@/store/appStore';
import { handleNotificationNavigation } from './openNotification';
import { announceCall, isActionAllowed } from './pendingCall';
import { isGroupChat, markChatRead, muteChat } from './quickActions/chatActions';

const isLinkTo = (link: string, path: string) =>
  link.startsWith(`${ORVANTA_LINK_SCHEME}://${path}`);

/** The decoded parameter; "" if it is missing or invalid. */
function parameterOf(link: string, name: string): string {
  // The [?&] keeps a name from matching the end of a longer one. In "?callId=c%201&action=answer",
  // callId gives "c%201", which is decoded to "c 1".
  const [, value = ''] = new RegExp(`[?&]${name}=([^&]*)`).exec(link) ?? [];
  try {
    return decodeURIComponent(value);
  } catch {
    // A malformed escape such as "%E0%" makes decodeURIComponent throw.
    return '';
  }
}

interface LinkedChat {
  reference: string;
  peer: string;
  reply: string;
}

const chatActions: Record<string, (chat: LinkedChat) => Promise<void> | void> = {
  async chat_acknowledge({ reference, peer }) {
    const me = useAppStore.getState().user?.ovUserId;
    if (me) await markChatRead({ me, peer, reference, isGroup: await isGroupChat(reference) });
  },
  async chat_mute({ reference, peer }) {
    const me = useAppStore.getState().user?.ovUserId;
    const isGroup = await isGroupChat(reference);
    // A direct chat's settings are stored under its peer, so only a group can be muted without
    // one.
    if (me && (isGroup || peer)) await muteChat({ me, peer, reference, isGroup });
  },
  chat_reply({ reference, peer, reply }) {
    inbox.leave({ pendingChatReply: { conversationId: reference, text: reply } });
    handleNotificationNavigation({
      type: 'chat_message',
      conversationId: reference,
      senderUid: peer,
    });
  },
};

/** Runs the action in a chat notification's link. */
export async function handleChatActionLink(link: string): Promise<void> {
  const reference = parameterOf(link, 'conversationId');
  if (!isLinkTo(link, 'chat-action') || !reference) return;
  const action = parameterOf(link, 'action');
  // Without hasOwn, an action named "constructor" would find an inherited function.
  if (!Object.hasOwn(chatActions, action)) return;
  const chat = {
    reference,
    peer: parameterOf(link, 'senderUid'),
    reply: parameterOf(link, 'reply'),
  };
  try {
    await chatActions[action]?.(chat);
  } catch (error) {
    // The person can still do it in the chat.
    console.warn('[Notifications] chat link failed:', error);
  }
}

/** Shows the call, with the action chosen on the phone's ringing screen. */
export async function handleIncomingCallLink(link: string): Promise<void> {
  const callId = parameterOf(link, 'callId');
  if (!isLinkTo(link, 'incoming-call') || !callId) return;
  const action = parameterOf(link, 'action');
  // A refused answer becomes "", and announceCall then keeps only what was already chosen for the
  // same call.
  announceCall(callId, (await isActionAllowed(callId, action)) ? action : '');
  handleNotificationNavigation({ type: 'incoming_call', callId });
}
