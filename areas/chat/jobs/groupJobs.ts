import { setGroupTyping } from '@/areas/groups/groupService';
import { loadGroupInfo, refreshSeclusions } from '@/areas/groups/info/loadGroupInfo';
import { refreshMembershipState } from '@/areas/groups/info/membership';
import { followMemberships } from '@/areas/messages/memberships';
import { EMPTY_ORVANTA_RICH_DOCUMENT } from '@/areas/richText';
import { repeatable } from '@/base/async';
import type { Fields } from '@/base/fields';
import { watchRows } from '@/server/watchRows';
import { cancelVoiceNote } from '../media/voiceNote';
import { receiveSystemEvents } from '../messages/history';
import { knownSenderName } from '../messages/messageRows';
import { withAuthor } from '../messages/quotes';
import { showAndSave } from '../messages/showAndSave';
import { mayParticipate, membershipLost } from '../status';
import type { ChatJob } from './runJobs';

export const membership: ChatJob = {
  inputs: (chat, now, online) => chat.isGroup && [online],
  start(chat) {
    void refreshMembershipState(chat);
  },
};

/** The rest of a member's row, such as the unread count, changes with each message. */
const membershipOf = (row: Fields): string =>
  JSON.stringify(row, ['member_status', 'members_changed_at', 'muted', 'archived']);

/** Follows the group's name, members and invitations, and the person's own membership. */
export const groupChanges: ChatJob = {
  inputs: (chat, now, online) =>
    chat.isGroup && online && now.membershipChecked && [mayParticipate(chat, now)],
  start(chat, isCurrent) {
    let ownMembership = '';

    const reload = repeatable(async () => {
      if (isCurrent() && mayParticipate(chat, chat.store.getState())) {
        await loadGroupInfo(chat);
      }
    });
    const receiveEvents = () =>
      receiveSystemEvents(chat, isCurrent).catch((error) => {
        console.warn('[ChatView] group events could not be stored', error);
      });
    const refresh = repeatable(async () => {
      await refreshMembershipState(chat);
      if (!isCurrent()) return;
      void reload();
      void receiveEvents();
      // Each change of members or their phones makes a new key necessary.
      chat.store.setState(({ keyResolveTick }) => ({ keyResolveTick: keyResolveTick + 1 }));
    });

    const ofGroup = `conversation_id=eq.${chat.conversationId}`;
    void reload();
    // This job starts anew when the membership ends: the members then read why.
    if (!mayParticipate(chat, chat.store.getState())) void receiveEvents();
    const ends = [
      // The server tells members of changes among them through their own row.
      followMemberships(chat.me, {
        onChange(row) {
          if (row && row.conversation_id !== chat.conversationId) return;
          const membership = row ? membershipOf(row) : '';
          if (membership === ownMembership) return;
          ownMembership = membership;
          void refresh();
        },
        onGap: refresh,
      }),
      watchRows({
        name: `group_profile_${chat.conversationId}`,
        tables: {
          ov_group_profiles: ofGroup,
          ov_group_invitations: ofGroup,
          ov_seclusion_participants: `user_id=eq.${chat.me}`,
        },
        onChange: (_event, _row, table) =>
          void (table === 'ov_seclusion_participants' ? refreshSeclusions(chat) : refresh()),
        onGap: refresh,
      }),
    ];
    return () => {
      for (const end of ends) end();
    };
  },
};

/**
 * Messages may come, and be quoted, before the members' names, which quotes and the list of
 * conversations read from them.
 */
export const senderNames: ChatJob = {
  inputs: (_, now) => now.localLoaded && now.groupMembers.length > 0 && [now.groupMembers],
  start(chat) {
    const named = chat.shown
      .loaded()
      .filter(({ senderName, replyTo }) => !senderName || (replyTo?.text && !replyTo.senderName))
      .map((message) => ({
        ...message,
        senderName: knownSenderName(chat, message) || undefined,
        replyTo: message.replyTo && withAuthor(chat, message.replyTo),
      }));
    showAndSave(chat, named).catch((error) => {
      console.warn('[ChatView] names of senders could not be stored', error);
    });
  },
};

/** Empties the composer when the person is no longer in the group. */
export const lostMembership: ChatJob = {
  inputs: (chat, now) => membershipLost(chat, now) && [],
  start(chat) {
    const { conversationId, store } = chat;
    cancelVoiceNote(chat);
    store.setState({
      plainText: '',
      document: EMPTY_ORVANTA_RICH_DOCUMENT,
      replyTarget: null,
      pendingMedia: null,
      captionText: '',
      captionDocument: null,
      richMode: false,
      chatKeyReady: false,
    });
    // Fails where the server has already ended it.
    setGroupTyping(conversationId, 0).catch(() => {});
  },
};
