import { latestOnly } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import { hasOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { getGroupMembershipState } from '../groupService';
import type { OpenGroup } from '../openGroup';
import type { GroupMembershipState } from '../records';
import { membershipKey } from '../storedKeys';

/** For groups that this account has never been in: they come from a backup of an earlier one. */
const stranger: GroupMembershipState = {
  member_status: 'stranger',
  group_active: true,
  group_role: 'member',
  joined_at: null,
  approved_history_ranges: [],
  is_creator: false,
  has_history_gap: false,
  latest_history_request: null,
  can_request_history: false,
  can_send: false,
};

const copyOf = ({ me, conversationId }: OpenGroup) => membershipKey.of(me, conversationId);

async function readCopy(group: OpenGroup): Promise<GroupMembershipState | null> {
  try {
    const { owner, cid, state } = fieldsOf(await copyOf(group).get());
    const isOwn = owner === group.me && cid === group.conversationId;
    return isOwn ? ((state as GroupMembershipState) ?? null) : null;
  } catch {
    // A damaged copy is no loss: the server has the state.
    return null;
  }
}

async function writeCopy(group: OpenGroup, state: GroupMembershipState): Promise<void> {
  const { member_status, group_active, group_role, joined_at, approved_history_ranges } = state;
  await copyOf(group).set({
    owner: group.me,
    cid: group.conversationId,
    state: {
      member_status,
      group_active,
      group_role,
      joined_at,
      approved_history_ranges: approved_history_ranges ?? [],
    },
  });
}

const checks = new WeakMap<OpenGroup, () => () => boolean>();

/**
 * Reads the membership from the phone's copy, then from the server when online. Only the latest
 * call counts. Null where none is known.
 */
export async function refreshMembershipState(
  group: OpenGroup,
): Promise<GroupMembershipState | null> {
  const begin = checks.get(group) ?? latestOnly();
  checks.set(group, begin);
  const isLatest = begin();
  const isCurrent = () =>
    isLatest() && group.isOpen() && useAppStore.getState().user?.ovUserId === group.me;

  const { store } = group;
  if (!store.getState().membershipChecked) {
    const copy = await readCopy(group);
    if (!isCurrent()) return null;
    // Without a copy, wait for the server before locking the group.
    const isKnown = copy !== null || !hasOnlineAccess();
    store.setState({ membershipState: copy, membershipChecked: isKnown });
  }
  if (!hasOnlineAccess()) return store.getState().membershipState;
  try {
    const state = (await getGroupMembershipState(group.conversationId)) ?? stranger;
    if (!isCurrent()) return null;
    store.setState({ membershipState: state, membershipChecked: true });
    // Without the copy the group would be locked the next time the phone is offline.
    await writeCopy(group, state).catch(() => {});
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
