import type { StoreApi } from 'zustand/vanilla';

import type { Tasks } from '@/store/tasks';
import type {
  GroupHistoryRequest,
  GroupInfo,
  GroupInvitation,
  GroupMemberRow,
  GroupMembershipState,
  GroupPreferences,
  GroupRole,
  GroupSeclusion,
  HistoryTransfer,
  SourceHistoryTransfer,
} from './records';

/** What is known of the group of an open chat. */
export interface GroupState {
  groupInfo: GroupInfo | null;
  groupMembers: GroupMemberRow[];
  groupPreferences: GroupPreferences;
  membershipState: GroupMembershipState | null;
  /** Always true in a direct chat. A group's membership may come from the phone's copy. */
  membershipChecked: boolean;

  groupInfoVisible: boolean;
  /** The owner is asked whether to delete the group for everyone. */
  deleteGroupConfirmVisible: boolean;
  // The first two are only for managers.
  groupInvitations: GroupInvitation[];
  groupHistoryRequests: GroupHistoryRequest[];
  mySeclusions: GroupSeclusion[];

  /** Earlier messages that others wait for, and those for this person. */
  sourceHistoryTransfers: SourceHistoryTransfer[];
  myHistoryTransfers: HistoryTransfer[];
}

/** The open chat of a group, as far as the group's own operations need it. */
export interface OpenGroup {
  /** The signed-in person's id. */
  readonly me: string;
  readonly isGroup: boolean;
  readonly conversationId: string;
  readonly store: StoreApi<GroupState>;
  /** What is done with the group, by the id of the member, invitation or request. */
  readonly tasks: Tasks;
  isOpen(): boolean;
}

export const newGroupState = (isGroup: boolean): GroupState => ({
  groupInfo: null,
  groupMembers: [],
  groupPreferences: { muted: false, archived: false },
  membershipState: null,
  membershipChecked: !isGroup,

  groupInfoVisible: false,
  deleteGroupConfirmVisible: false,
  groupInvitations: [],
  groupHistoryRequests: [],
  mySeclusions: [],

  sourceHistoryTransfers: [],
  myHistoryTransfers: [],
});

/** Rows of former members stay, for the names on their messages. */
export const isStillMember = ({ member_status }: GroupMemberRow): boolean =>
  (member_status || 'active') === 'active';

export const memberCount = ({ groupMembers }: Pick<GroupState, 'groupMembers'>): number =>
  groupMembers.filter(isStillMember).length;

type Membership = Pick<GroupState, 'membershipChecked' | 'membershipState'>;

export const isActiveMember = ({ membershipChecked, membershipState }: Membership): boolean =>
  membershipChecked &&
  membershipState?.member_status === 'active' &&
  membershipState.group_active !== false;

/** Somebody waits for a decision about earlier messages, or there is news in a side discussion. */
export const hasWaiting = (
  me: string,
  { groupHistoryRequests, mySeclusions }: Pick<GroupState, 'groupHistoryRequests' | 'mySeclusions'>,
): boolean =>
  mySeclusions.some(({ has_news }) => has_news) ||
  groupHistoryRequests.some(
    // Another manager decides about one's own.
    ({ status, requester_user_id }) => status === 'pending' && requester_user_id !== me,
  );

/** The person's own. Who has left a group or was removed has none there any more. */
export const ownRole = (
  state: Membership & Pick<GroupState, 'groupInfo'>,
): GroupRole | undefined =>
  isActiveMember(state) ? state.groupInfo?.caller_group_role : undefined;

export const isManager = (state: Parameters<typeof ownRole>[0]): boolean =>
  ['owner', 'administrator'].includes(ownRole(state) ?? '');
