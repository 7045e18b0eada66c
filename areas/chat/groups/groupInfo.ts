/*
 * Fetches a group's details, members and personal preferences side by side and puts them into the
 * chat's store together. If one request fails or takes too long, none of the three is stored.
 */
import {
  getGroupInfo,
  getGroupPersonalPreferences,
  listGroupMembers,
} from '@/areas/groups/groupService';
import type { GroupInfo, GroupMemberRow } from '@/areas/groups/records';
import { withDeadline } from '@/base/async';
import type { ChatSession } from '../chat.types';
import { refreshIdentities } from '../refreshIdentities';

/**
 * In milliseconds, for each request. As they run at once, the whole wait is about this long too.
 */
const stepDeadline = 7000;

const inTime = <Value>(step: Promise<Value>): Promise<Value> =>
  withDeadline(step, stepDeadline, 'Group information request timed out');

/**
 * Without duplicates and sorted, so that the same members in another order compare as equal.
 */
const idsOf = (members: readonly GroupMemberRow[] | null): string[] =>
  [...new Set((members ?? []).map(({ user_id }) => user_id))].sort();

/**
 * Loads the group, its members and the person's preferences. On failure the last known values stay.
 */
export async function loadGroupInfo(
  chat: ChatSession,
  showSpinner = true,
): Promise<GroupInfo | null> {
  const { conversationId, isGroup, store } = chat;
  if (!isGroup) return null;
  if (showSpinner) store.setState({ groupInfoLoading: true });
  try {
    const [groupInfo, groupMembers, preferences] = await Promise.all([
      inTime(getGroupInfo(conversationId)),
      inTime(listGroupMembers(conversationId)),
      inTime(getGroupPersonalPreferences(conversationId)),
    ]);
    if (!chat.isOpen()) return null;
    const ids = idsOf(groupMembers);
    // Compare before the new members are stored, or no change would be seen. Going from "a,b" to
    // "a,b,c" refreshes identities; "b,a" does not.
    if (ids.join() !== idsOf(store.getState().groupMembers).join()) void refreshIdentities(ids);
    store.setState({
      ...(groupInfo && { groupInfo }),
      groupMembers: groupMembers ?? [],
      groupPreferences: {
        muted: preferences?.muted === true,
        archived: preferences?.archived === true,
      },
    });
    return groupInfo;
  } catch (error) {
    console.warn('[ChatView] group info load failed', error);
    return null;
  } finally {
    // Also runs after the early return for a closed chat.
    if (showSpinner) store.setState({ groupInfoLoading: false });
  }
}
