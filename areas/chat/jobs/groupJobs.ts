import { setGroupTyping } from '@/areas/groups/groupService';
import { EMPTY_ORVANTA_RICH_DOCUMENT } from '@/areas/richText';
import { repeatable } from '@/base/async';
import type { Fields } from '@/base/fields';
import { watchRows } from '@/server/watchRows';
import { loadGroupInfo } from '../groups/groupInfo';
import { refreshMembershipState } from '../groups/membership';
import { mayParticipate, membershipLost } from '../status';
import type { ChatJob } from './runJobs';

/** Whether the person is still in the group, from the phone's copy and then from the server. */
export const membership: ChatJob = {
  inputs: (chat, now, online) => chat.isGroup && [online],
  start(chat) {
    void refreshMembershipState(chat);
  },
};

/** A member's row also counts what is unread, and so changes with each message. */
const membershipOf = (row: Fields): string =>
  JSON.stringify(row, ['member_status', 'members_changed_at', 'muted', 'archived']);

/** Follows the group's name, members and invitations, and whether the person is still among them. */
export const groupChanges: ChatJob = {
  inputs: (chat, now, online) =>
    chat.isGroup && online && now.membershipChecked && [mayParticipate(chat, now)],
  start(chat, isCurrent) {
    let ownMembership = '';

    const reload = repeatable(async () => {
      if (isCurrent() && mayParticipate(chat, chat.store.getState())) {
        await loadGroupInfo(chat, false);
      }
    });
    const refresh = repeatable(async () => {
      await refreshMembershipState(chat);
      if (!isCurrent()) return;
      void reload();
      // Who joins, leaves or has a new phone takes the key out of use.
      chat.store.setState(({ keyResolveTick }) => ({ keyResolveTick: keyResolveTick + 1 }));
    });

    void reload();
    return watchRows({
      name: `group_members_info_${chat.conversationId}`,
      tables: ['ov_conversation_members', 'ov_group_profiles', 'ov_group_invitations'],
      conversationId: chat.conversationId,
      onChange: (_, row, table) => {
        if (table === 'ov_conversation_members') {
          const membership = membershipOf(row);
          if (membership === ownMembership) return;
          ownMembership = membership;
        }
        void refresh();
      },
      onGap: refresh,
    });
  },
};

/** Who is no longer in the group has nothing to write there. */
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
    // The server may have ended the person's typing themselves.
    setGroupTyping(conversationId, 0).catch(() => {});
  },
};
