/*
 * Starts a discussion without one member once the person has confirmed, and builds the address its
 * screen opens with. The creation runs inside act, and the new session id reaches open only if act
 * reports success. For a discussion that already exists, addressOfSeclusion builds the same kind
 * of address from its listed record.
 */
import { createGroupSeclusion } from '../groupService';
import { act, confirm } from '../info/act';
import { isManager, type OpenGroup } from '../openGroup';
import type { GroupMemberRow, GroupSeclusion } from '../records';

const title = 'Seclusion Discussion';

/** The fields of the address "/group-seclusion". */
export interface SeclusionAddress {
  sessionId: string;
  title: string;
  /** "1" shows the button that ends the discussion. */
  canClose: '0' | '1';
}

/** Creates a discussion of everybody in the group but this member, who learns nothing of it. */
export function startSeclusionDiscussion(
  group: OpenGroup,
  member: GroupMemberRow,
  open: (address: SeclusionAddress) => void,
): void {
  const name = member.display_name || 'this member';
  async function start(): Promise<void> {
    // Carries the id out of the callback, since the result of act tells only whether it worked.
    let sessionId = '';
    const isStarted = await act(
      group,
      {
        key: member.user_id,
        title,
        failure: 'Could not start the private discussion.',
      },
      async () => {
        sessionId = await createGroupSeclusion({
          parentConversationId: group.conversationId,
          excludedUserIds: [member.user_id],
          title,
          purpose: 'Private Group decision discussion',
        });
      },
    );
    // No role check is needed: the server lets the same people, owner and admins, create and close
    // a discussion.
    if (isStarted) open({ sessionId, title, canClose: '1' });
  }
  confirm(
    'Start Seclusion Discussion?',
    `A separate encrypted discussion will be created for the current Group members except ${name}. ${name} remains in the ordinary Group and will not see, receive or be notified about the private branch.`,
    { text: 'Start', onPress: () => void start() },
  );
}

/**
 * A closed discussion gives "0" even to a manager, and an empty title falls back to the general
 * one.
 */
export const addressOfSeclusion = (
  { store }: OpenGroup,
  { session_id, title: given, status }: GroupSeclusion,
): SeclusionAddress => ({
  sessionId: session_id,
  title: given || title,
  canClose: isManager(store.getState()) && status === 'active' ? '1' : '0',
});
