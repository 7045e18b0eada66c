import { getGroupMembershipState } from '@/areas/groups/groupService';
import type { GroupMembershipState } from '@/areas/groups/records';
import { latestOnly } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import { hasOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import type { ChatSession } from '../chat.types';
import { membershipKey } from '../storedKeys';

const copyOf = ({ me, conversationId }: ChatSession) => membershipKey.of(me, conversationId);

async function readCopy(chat: ChatSession): Promise<GroupMembershipState | null> {
  try {
    const { owner, cid, state } = fieldsOf(await copyOf(chat).get());
    const isOwn = owner === chat.me && cid === chat.conversationId;
    return isOwn ? ((state as GroupMembershipState) ?? null) : null;
  } catch {
    // A damaged copy is no loss: the server has the state.
    return null;
  }
}

async function writeCopy(chat: ChatSession, state: GroupMembershipState | null): Promise<void> {
  if (!state) return copyOf(chat).remove();
  const { member_status, group_active, group_role, joined_at, approved_history_ranges } = state;
  await copyOf(chat).set({
    owner: chat.me,
    cid: chat.conversationId,
    state: {
      member_status,
      group_active,
      group_role,
      joined_at,
      approved_history_ranges: approved_history_ranges ?? [],
    },
  });
}

const checks = new WeakMap<ChatSession, () => () => boolean>();

/**
 * Reads the membership from the phone's copy, then from the server when online. Only the latest
 * call counts. Null where none is known.
 */
export async function refreshMembershipState(
  chat: ChatSession,
): Promise<GroupMembershipState | null> {
  const begin = checks.get(chat) ?? latestOnly();
  checks.set(chat, begin);
  const isLatest = begin();
  const isCurrent = () =>
    isLatest() && chat.isOpen() && useAppStore.getState().user?.ovUserId === chat.me;

  const { store } = chat;
  if (!store.getState().membershipChecked) {
    const copy = await readCopy(chat);
    if (!isCurrent()) return null;
    // Without a copy, wait for the server before locking the group.
    const isKnown = copy !== null || !hasOnlineAccess();
    store.setState({ membershipState: copy, membershipChecked: isKnown });
  }
  if (!hasOnlineAccess()) return store.getState().membershipState;
  try {
    const state = (await getGroupMembershipState(chat.conversationId)) ?? null;
    if (!isCurrent()) return null;
    store.setState({ membershipState: state, membershipChecked: true });
    // Without the copy the group would be locked the next time the phone is offline.
    await writeCopy(chat, state).catch(() => {});
    return state;
  } catch (error) {
    console.warn(
      '[ChatView] membership refresh unavailable; retaining previously authorized local history',
      error,
    );
    if (isCurrent()) store.setState({ membershipChecked: true });
    return store.getState().membershipState;
  }
}
