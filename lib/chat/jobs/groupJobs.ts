import { setGroupTyping } from '../../groups/groupService';
import { EMPTY_ORVANTA_RICH_DOCUMENT } from '../../richText';
import { loadGroupInfo } from '../groups/groupInfo';
import { refreshMembershipState } from '../groups/membership';
import { membershipLost, mayParticipate } from '../status';
import { repeatable } from './repeatable';
import type { ChatJob } from './runJobs';
import { watchRows } from './watchRows';

/** Whether the person is still in the group, from the phone's copy and then from the services. */
export const membership: ChatJob = {
  inputs: (chat, now, online) => chat.isGroup && [online],
  start(chat) {
    void refreshMembershipState(chat);
  },
};

/** Follows the group's name, members and invitations. */
export const groupChanges: ChatJob = {
  inputs: (chat, now, online) => chat.isGroup && online && [],
  start(chat, isCurrent) {
    const reload = repeatable(async () => {
      await loadGroupInfo(chat, false);
    });
    const checkMembership = repeatable(async () => {
      const state = await refreshMembershipState(chat);
      if (!isCurrent() || !state || !mayParticipate(chat, chat.store.getState())) return;
      // Who leaves takes the key out of use.
      chat.store.setState(({ keyResolveTick }) => ({ keyResolveTick: keyResolveTick + 1 }));
    });
    void reload();
    return watchRows({
      name: `group_members_info_${chat.conversationId}`,
      tables: ['ov_conversation_members', 'ov_group_profiles', 'ov_group_invitations'],
      conversationId: chat.conversationId,
      onChange: (_, __, table) => {
        void reload();
        if (table !== 'ov_group_invitations') void checkMembership();
      },
    });
  },
};

/** Who is no longer in the group can write nothing more, and loses the key. */
export const lostMembership: ChatJob = {
  inputs: (chat, now) => membershipLost(chat, now) && [],
  start({ conversationId, store }) {
    store.setState({
      plainText: '',
      document: EMPTY_ORVANTA_RICH_DOCUMENT,
      replyTarget: null,
      pendingMedia: null,
      captionText: '',
      richMode: false,
      chatKeyReady: false,
    });
    // The services may have ended the person's typing themselves.
    setGroupTyping(conversationId, 0).catch(() => {});
  },
};
