import { getChatSettings } from '@/areas/messages/repositories/conversationsRepository';
import { isChatAccentId } from '../accentThemes';
import { refreshIdentities } from '../refreshIdentities';
import { findRefusal } from '../sending/refusals';
import { cleanupExpiredMessages } from '../settings/expiry';
import type { ChatJob } from './runJobs';

/** How the person has set up this chat. Messages that disappear do so at each opening. */
export const chatSettings: ChatJob = {
  inputs: (chat, now, online) => !chat.isGroup && online && now.listRevealed && [],
  start(chat, isCurrent) {
    getChatSettings(chat.me, chat.contactUid)
      .then(async (settings) => {
        if (!isCurrent() || !settings) return;
        const { theme } = settings;
        chat.store.setState({
          directMuted: settings.muted === true,
          ...(isChatAccentId(theme) && { chatAccentId: theme }),
        });
        if (settings.disappearing_messages === '24h') await cleanupExpiredMessages(chat);
      })
      .catch((error) => console.warn('[ChatView] chat accent load failed safely', error));
  },
};

/** Learns early whether this person may be written to, so that nobody has to wait for it later. */
export const messagePolicy: ChatJob = {
  inputs: (chat, now, online) => !chat.isGroup && online && now.listRevealed && [],
  start(chat, isCurrent) {
    void findRefusal(chat.contactUid).then((messageRefusal) => {
      if (isCurrent()) chat.store.setState({ messageRefusal });
    });
  },
};

/** Keeps the other person's name and picture current. Those of a group come with its members. */
export const identity: ChatJob = {
  inputs: (chat, now, online) => !chat.isGroup && online && now.listRevealed && [],
  start: ({ contactUid }) => void refreshIdentities([contactUid]),
};
