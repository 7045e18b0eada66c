import { draft } from './composerJobs';
import { groupChanges, lostMembership, membership } from './groupJobs';
import { keyResolution } from './keyJobs';
import { liveMessages } from './liveJobs';
import { activeChat, lists, localLoad, reveal, storedAtHand, storedMessages } from './openingJobs';
import type { ChatJob } from './runJobs';
import { chatSettings, identity, messagePolicy } from './settingsJobs';
import { ownReceipts } from './statusJobs';
import { peerTyping } from './typingJob';

/**
 * Everything that an open chat does by itself, in the order in which it starts. What the phone keeps
 * is drawn before anybody is asked.
 */
export const chatJobs: readonly ChatJob[] = [
  activeChat,
  storedMessages,
  lists,
  membership,
  lostMembership,
  localLoad,
  draft,
  reveal,
  storedAtHand,
  keyResolution,
  liveMessages,
  ownReceipts,
  peerTyping,
  groupChanges,
  messagePolicy,
  chatSettings,
  identity,
];
