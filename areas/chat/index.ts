/**
 * One open conversation without its screen. `openChat` gives its session; the screen draws what it
 * needs of the session's store, and calls the operations below with the session.
 */
export {
  type ChatAccentId,
  chatAccentThemes,
} from './accentThemes';
export { forwardMessages } from './actions/forward';
export {
  chatReactions,
  editableTextOf,
  handleCopyMessage,
  handleDelete,
  handleDeleteForMe,
  handleReaction,
  handleStarMessage,
  saveEdit,
} from './actions/messageActions';
export {
  clearSelection,
  handleBulkCopy,
  handleBulkDelete,
  handleBulkForward,
  handleBulkSave,
  handleBulkStar,
  selectMessage,
  toggleSelected,
} from './actions/selection';
export type { ChatConversation, ChatSession, ChatState } from './chat.types';
export { handleTextChange, setReplyTarget } from './composer/composer';
export { fmtDateDivider } from './formatting';
export { handleDeleteLocalGroup } from './groups/deleteLocalGroup';
export { pictureKeysOf } from './keys/pictureKeys';
export { startKeySharing } from './keys/shareKeys';
export {
  findSavedMessages,
  findSharedMedia,
  findStarredMessages,
  saveMessages,
} from './messages/collections';
export { loadOlderMessages, loadUntilMessage } from './messages/history';
export { senderNameOf } from './messages/messageRows';
export { messageMatchesReference } from './messages/reference';
export { clearFirstUnread, searchMessages } from './messages/search';
export { conversationIdOf, openChat } from './openChat';
export { startOutbox } from './sending/outbox';
export { retryMessage } from './sending/retryMessage';
export { sendText } from './sending/sendText';
export { handleBlockUser, readDirectBlock } from './settings/blockUser';
export {
  handleArchiveChat,
  handleDisappearingMessages,
  handleMuteChat,
  selectChatAccent,
} from './settings/chatSettings';
export {
  composerLocked,
  headerStatusLabel,
  isOfficialChannel,
  membershipLost,
  participationLockText,
} from './status';
