import { getChatSettings } from '@/areas/messages/repositories/conversationsRepository';
import { refreshIdentities } from '@/areas/people/contacts/refreshIdentities';
import {
  currentContactPresence,
  watchContactPresence,
} from '@/areas/people/presence/contactPresence';
import { isChatAccentId } from '../accentThemes';
import { findRefusal } from '../sending/refusals';
import { showSettings } from '../settings/chatSettings';
import { groupAccentKey } from '../storedKeys';
import type { ChatJob } from './runJobs';

/** Loads the person's settings for this chat. */
export const chatSettings: ChatJob = {
  inputs: (chat, now, online) => !chat.isGroup && online && now.listRevealed && [],
  start(chat, isCurrent) {
    getChatSettings(chat.me, chat.contactUid)
      .then((settings) => {
        if (!isCurrent() || !settings) return;
        const { theme } = settings;
        showSettings(chat, settings);
        if (isChatAccentId(theme)) chat.store.setState({ chatAccentId: theme });
      })
      .catch((error) => console.warn('[ChatView] chat accent load failed safely', error));
  },
};

export const groupAccent: ChatJob = {
  inputs: (chat) => chat.isGroup && [],
  start(chat, isCurrent) {
    void groupAccentKey
      .of(chat.me, chat.conversationId)
      .get()
      .then((theme) => {
        if (isCurrent() && isChatAccentId(theme)) chat.store.setState({ chatAccentId: theme });
      });
  },
};

/**
 * Asks in advance whether this person may be written to, so that sending needn't wait, and again when
 * either of them ends or renews the relationship.
 */
export const messagePolicy: ChatJob = {
  inputs: (chat, now, online) => !chat.isGroup && online && now.listRevealed && [],
  start(chat, isCurrent) {
    const { contactUid, store } = chat;
    const reasonNow = () => currentContactPresence(contactUid)?.relationshipReason;
    let reason = reasonNow();
    async function check(): Promise<void> {
      const messageRefusal = await findRefusal(chat);
      if (isCurrent()) store.setState({ messageRefusal });
    }
    void check();
    return watchContactPresence(contactUid, () => {
      if (reasonNow() === reason) return;
      reason = reasonNow();
      void check();
    });
  },
};

/** Updates the other person's name and picture. In a group `loadGroupInfo` does it. */
export const identity: ChatJob = {
  inputs: (chat, now, online) => !chat.isGroup && online && now.listRevealed && [],
  start: ({ contactUid }) => void refreshIdentities([contactUid]),
};
