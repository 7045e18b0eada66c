import { perPerson, type WorkItem } from '@/areas/account/work/workItem';
import { dismissChatNotices } from '@/areas/chat/dismissNotices';
import { onTerminatedHere } from '@/areas/people/relationships/terminatedHere';
import { followContactIdentities } from './contactIdentities';
import { deleteConversationsWith } from './onPhone/deleteConversationsWith';
import { followReadChats } from './readElsewhere';

export const contactIdentitySync: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => followContactIdentities(userId),
};

export const chatsReadElsewhere: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => followReadChats(userId),
};

/** Deletes what the phone stores about a contact when the person terminates the relationship. */
export const terminatedContent: WorkItem = {
  start: () =>
    onTerminatedHere(async (owner, ovUserId) => {
      await deleteConversationsWith(owner, ovUserId);
      // If it fails: the notification opens a chat that says that the relationship has ended.
      await dismissChatNotices({ ovUserId }).catch(() => {});
    }),
};
