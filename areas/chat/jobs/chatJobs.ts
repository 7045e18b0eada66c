import { draft } from './composerJobs';
import { groupChanges, lostMembership, membership, senderNames } from './groupJobs';
import { historyDecision, historyReceipt, historySupply } from './historyJobs';
import { keyResolution } from './keyJobs';
import { watchConversationMessages } from './liveJobs';
import {
  activeChat,
  lists,
  localLoad,
  preloadMessages,
  reveal,
  storedMessages,
} from './openingJobs';
import type { ChatJob } from './runJobs';
import { chatSettings, groupAccent, identity, messagePolicy } from './settingsJobs';
import { ownReceipts } from './statusJobs';
import { peerTyping } from './typingJob';

/**
 * What an open chat does by itself, in starting order. The phone's own messages come first: they
 * are drawn before any request.
 */
export const chatJobs: readonly ChatJob[] = [
  storedMessages,
  localLoad,
  activeChat,
  lists,
  membership,
  lostMembership,
  draft,
  reveal,
  preloadMessages,
  keyResolution,
  watchConversationMessages,
  ownReceipts,
  peerTyping,
  groupChanges,
  senderNames,
  historyDecision,
  historySupply,
  historyReceipt,
  messagePolicy,
  chatSettings,
  groupAccent,
  identity,
];
