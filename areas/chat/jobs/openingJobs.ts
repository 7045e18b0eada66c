import {
  followLocalMessages,
  loadNewestMessages,
  openLocalMessages,
} from '@/areas/messages/localMessages';
import { loadLocalRelationshipStates } from '@/areas/people/relationships/localStates';
import { clearLocalTerminationCutoff } from '@/areas/people/relationships/terminationCutoffs';
import { chatOnScreen } from '@/navigation/chatOnScreen';
import { files } from '@/platform/storage/files';
import type { ChatSession } from '../chat.types';
import { refreshLists } from '../messages/refreshLists';
import { findUnsent, noteUnsent } from '../sending/outbox';
import type { ChatJob } from './runJobs';

/** Notifications of the open chat stay silent. */
export const activeChat: ChatJob = {
  inputs: () => [],
  start({ conversationId }) {
    chatOnScreen.__ORVANTA_ACTIVE_CHAT__ = conversationId;
    return () => {
      if (chatOnScreen.__ORVANTA_ACTIVE_CHAT__ === conversationId) {
        chatOnScreen.__ORVANTA_ACTIVE_CHAT__ = null;
      }
    };
  },
};

/** Shows what the phone stores, whoever has changed it. */
export const storedMessages: ChatJob = {
  inputs: () => [],
  start: (chat) =>
    followLocalMessages(chat.me, chat.conversationId, (stored, taken) => {
      chat.shown.setStored(stored);
      for (const message of taken) chat.shown.markStored(message);
      refreshLists(chat);
    }),
};

export const lists: ChatJob = {
  inputs: (_, now) => now.localLoaded && [now.membershipState, now.searchQuery],
  start: (chat) => refreshLists(chat),
};

/** Loads the phone's messages, before any request. */
export const localLoad: ChatJob = {
  inputs: (_, now) => now.membershipChecked && [],
  start(chat, isCurrent) {
    const { me, shown, store } = chat;
    loadMessages(chat)
      .then(async ({ messages, isWhole }) => {
        if (!isCurrent()) return;
        if (!shown.isWhole) shown.setStored(messages, isWhole);
        refreshLists(chat);
        if (findUnsent(me, messages).length) await noteUnsent(chat);
      })
      .catch((error) => console.warn('[ChatView] local message load failed', error))
      .finally(() => {
        if (isCurrent()) store.setState({ localLoaded: true });
      });
  },
};

async function loadMessages(chat: ChatSession) {
  const { me, conversationId } = chat;
  const [newest] = await Promise.all([
    loadNewestMessages(me, conversationId),
    files.restore().catch((error) => console.warn('[ChatMedia] files are missing', error)),
  ]);
  if (!newest.mayHide) return newest;
  await repairCounterpartCutoff(chat).catch((error) => {
    console.warn('[ChatView] counterpart termination cutoff repair failed', error);
  });
  return { messages: await openLocalMessages(me, conversationId), isWhole: true };
}

/**
 * When the other side ended the relationship its history stays visible. A mark that hides it comes
 * from an earlier ending by this person, and no longer counts.
 */
async function repairCounterpartCutoff({ me, contactUid }: ChatSession): Promise<void> {
  const states = await loadLocalRelationshipStates(me);
  const isEnded = states.some(
    ({ contactOvUserId, state }) => contactOvUserId === contactUid && state === 'terminated',
  );
  if (isEnded) await clearLocalTerminationCutoff(me, contactUid);
}

const oneFrame = 16;

/** Shows the list only after its layout: otherwise people see it scroll to the newest message. */
export const reveal: ChatJob = {
  inputs: (_, now) => now.localLoaded && [],
  start({ store }) {
    const timer = setTimeout(() => store.setState({ listRevealed: true }), oneFrame);
    return () => clearTimeout(timer);
  },
};

/**
 * Saving a message needs the whole conversation in memory. Reading a long one takes a moment, so it
 * is read while the person is typing.
 */
export const preloadMessages: ChatJob = {
  inputs: (_, now) => now.listRevealed && now.plainText !== '' && [],
  start({ me, conversationId }) {
    openLocalMessages(me, conversationId).catch((error) =>
      console.warn('[ChatView] local message load failed', error),
    );
  },
};
