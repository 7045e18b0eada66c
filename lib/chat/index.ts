/**
 * One open conversation without its screen. `openChat` gives its session; the screen draws what it
 * needs of the session's store, and calls the operations below with the session.
 */
export {
  type ChatAccentId,
  type ChatAccentTheme,
  chatAccentThemes,
  defaultChatAccent,
} from './accentThemes';
export type {
  ChatConversation,
  ChatSession,
  ChatState,
  ComposerSnapshot,
  PendingMedia,
} from './chat.types';
export { handleTextChange, setReplyTarget, setRichMode } from './composer/composer';
export { applySharedPayload } from './composer/sharedContent';
export { fmtDateDivider, fmtTime } from './formatting';
export { handleDeleteLocalGroup } from './groups/deleteLocalGroup';
export { decryptPushPreview } from './keys/pushPreview';
export { loadOlderMessages, loadUntilMessage } from './messages/history';
export { senderNameOf } from './messages/messageRows';
export { messageMatchesReference } from './messages/quotes';
export { clearFirstUnread, searchMessages } from './messages/search';
export { openChat } from './openChat';
export { startOutbox } from './sending/outbox';
export { type ChatPush, sendChatPushNotification } from './sending/push';
export { retryMessage } from './sending/retryMessage';
export { sendText } from './sending/sendText';
export {
  handleArchiveChat,
  handleBlockUser,
  handleDisappearingMessages,
  handleMuteChat,
  selectChatAccent,
} from './settings/chatSettings';
export {
  composerLocked,
  headerStatusLabel,
  isOfficialChannel,
  mayParticipate,
  membershipLost,
  participationLockText,
} from './status';
