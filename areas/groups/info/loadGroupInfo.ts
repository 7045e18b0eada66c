/*
 * Fetches what a chat shows about its group and puts it into the group's store. The first round
 * brings the group, its members, the preferences and the history transfers; the second brings the
 * lists that depend on whether the person is a manager. Because the chat may be closed while a
 * request runs, isOpen is asked again before fetched values are stored.
 */
import { refreshIdentities } from '@/areas/people/contacts/refreshIdentities';
import { withDeadline } from '@/base/async';
import {
  getGroupInfo,
  getGroupPersonalPreferences,
  getMyHistoryTransfers,
  listGroupHistoryRequests,
  listGroupInvitations,
  listGroupMembers,
  listHistoryTransfersForSource,
  listMyGroupSeclusions,
} from '../groupService';
import { type GroupState, isManager, type OpenGroup } from '../openGroup';
import type { GroupInfo, GroupMemberRow } from '../records';
import { refreshMembershipState } from './membership';

const stepDeadline = 7000;

/**
 * Each request has its own deadline, so the two rounds together may take about twice as long as
 * stepDeadline.
 */
const inTime = <Value>(step: Promise<Value>): Promise<Value> =>
  withDeadline(step, stepDeadline, 'Group information request timed out');

/** A list that can't be loaded counts as empty. */
const listOf = <Row>(load: Promise<Row[]>): Promise<Row[]> =>
  inTime(load.then((rows) => rows ?? []).catch(() => []));

/**
 * Sorted and without duplicates, so that the same people in another order compare as equal: b, a,
 * b becomes a, b.
 */
const idsOf = (members: readonly GroupMemberRow[] | null): string[] =>
  [...new Set((members ?? []).map(({ user_id }) => user_id))].sort();

/** Loads the group as this chat shows it. On failure the last known values stay. */
export async function loadGroupInfo(group: OpenGroup): Promise<GroupInfo | null> {
  const { conversationId, isGroup, store } = group;
  if (!isGroup) return null;
  try {
    const [groupInfo, groupMembers, preferences, sourceHistoryTransfers, myHistoryTransfers] =
      await Promise.all([
        inTime(getGroupInfo(conversationId)),
        inTime(listGroupMembers(conversationId)),
        inTime(getGroupPersonalPreferences(conversationId)),
        listOf(listHistoryTransfersForSource(conversationId)),
        listOf(getMyHistoryTransfers(conversationId)),
      ]);
    if (!group.isOpen()) return null;
    const ids = idsOf(groupMembers);
    // Has to come before setState, which replaces the members it compares with. The identities
    // aren't awaited, so the group doesn't wait for them.
    if (ids.join() !== idsOf(store.getState().groupMembers).join()) void refreshIdentities(ids);
    // If groupInfo is null it is left out, and the stored one stays. Members that are null become
    // an empty list.
    store.setState({
      ...(groupInfo && { groupInfo }),
      groupMembers: groupMembers ?? [],
      groupPreferences: {
        muted: preferences?.muted === true,
        archived: preferences?.archived === true,
      },
      sourceHistoryTransfers,
      myHistoryTransfers,
    });
    // Needs the first round, because isManager judges by the groupInfo that has just arrived, laid
    // over the stored state.
    const lists = await loadLists(conversationId, isManager({ ...store.getState(), groupInfo }));
    if (group.isOpen()) store.setState(lists);
    return groupInfo;
  } catch (error) {
    // Doesn't reject, so an action that succeeded isn't reported as failed because of the reload
    // after it. What the first round has stored stays even if the second one fails.
    console.warn('[ChatView] group info load failed', error);
    return null;
  }
}

type Lists = Pick<GroupState, 'groupInvitations' | 'groupHistoryRequests' | 'mySeclusions'>;

/**
 * For anyone but a manager both lists are empty without a request. Storing them also clears what
 * was loaded while the person still was one.
 */
async function loadLists(conversationId: string, isManager: boolean): Promise<Lists> {
  const [mySeclusions, groupInvitations, groupHistoryRequests] = await Promise.all([
    listOf(listMyGroupSeclusions(conversationId)),
    isManager ? listOf(listGroupInvitations(conversationId)) : [],
    isManager ? listOf(listGroupHistoryRequests(conversationId)) : [],
  ]);
  return { mySeclusions, groupInvitations, groupHistoryRequests };
}

/** For what only the people of a side discussion learn. */
export async function refreshSeclusions({ conversationId, store, isOpen }: OpenGroup) {
  // A failure gives null here and not an empty list, so the known seclusions stay.
  const mySeclusions = await listMyGroupSeclusions(conversationId).catch(() => null);
  if (mySeclusions && isOpen()) store.setState({ mySeclusions });
}

export const refreshing = 'refresh';

/** Loads the group because the person wants to see it. */
export const refreshGroupInfo = (group: OpenGroup): Promise<boolean> =>
  group.tasks.run({ key: refreshing, failure: 'The group could not be loaded.' }, () =>
    Promise.all([loadGroupInfo(group), refreshMembershipState(group)]),
  );

export function openGroupInfo(group: OpenGroup): void {
  group.store.setState({ groupInfoVisible: true });
  // Not awaited: the information opens with the stored values and changes when the new ones
  // arrive.
  void refreshGroupInfo(group);
}

export const closeGroupInfo = ({ store }: OpenGroup): void =>
  store.setState({ groupInfoVisible: false });
