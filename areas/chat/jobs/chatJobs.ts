import { draft } from './composerJobs';
import { groupChanges, lostMembership, membership } from './groupJobs';
import { keyResolution } from './keyJobs';
import { watchConversationMessages } from './liveJobs';
import {
  activeChat,
  lists,
  localLoad,
  preloadMessages,
  reveal,
  savedMessages,
} from './openingJobs';
import type { ChatJob } from './runJobs';
import { chatSettings, identity, messagePolicy } from './settingsJobs';
import { ownReceipts } from './statusJobs';
import { peerTyping } from './typingJob';

/**
 * Everything that an open chat does by itself, in the order in which it starts. What the phone keeps
 * is read first, and drawn before anybody is asked.
 */
export const chatJobs: readonly ChatJob[] = [
  localLoad,
  activeChat,
  savedMessages,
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
  messagePolicy,
  chatSettings,
  identity,
];
