import { getProfileIdentityMetadata } from '../../supabase/repositories/usersRepository';
import { useAppStore } from '@/store/appStore';
import { getChatSettings } from '../../supabase/repositories/conversationsRepository';
import { isChatAccentId } from '../accentThemes';
import { cleanupExpiredMessages } from '../settings/expiry';
import { findRefusal } from '../sending/refusals';
import type { ChatJob } from './runJobs';

/** How the person has set up this chat. Messages that disappear do so at each opening. */
export const chatSettings: ChatJob = {
  inputs: (chat, now) => !chat.isGroup && now.online && now.localLoaded && [],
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
  inputs: (chat, now) => !chat.isGroup && now.online && [],
  start(chat, isCurrent) {
    void findRefusal(chat.contactUid).then((messageRefusal) => {
      if (isCurrent()) chat.store.setState({ messageRefusal });
    });
  },
};

/** Keeps the names and pictures of those in the chat current. */
export const identities: ChatJob = {
  inputs: (chat, now) => {
    const ids = chat.isGroup ? now.groupMembers.map(({ user_id }) => user_id) : [chat.contactUid];
    return now.online && ids.length > 0 && [...new Set(ids)].sort();
  },
  start(chat, isCurrent) {
    const ids = chat.isGroup
      ? chat.store.getState().groupMembers.map(({ user_id }) => user_id)
      : [chat.contactUid];
    getProfileIdentityMetadata(ids)
      .then((found) => {
        if (isCurrent() && found.length)
          useAppStore
            .getState()
            .upsertProfileIdentities(found.map((identity) => ({ ...identity })));
      })
      .catch((error) => console.warn('[ChatView] profile identity refresh failed', error));
  },
};
