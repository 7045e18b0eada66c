import { storedJson } from '@/base/storage/storedKey';
import type { GroupMembershipState } from './records';

/** The server's snapshot of a person's groups. */
export const groupRecoveryKey = storedJson<object>('orvanta:group:recovery:v1:', 'account');

/** Whether a person is in a group, as the server last said. */
export const membershipKey = storedJson<{
  owner: string;
  cid: string;
  state: Partial<GroupMembershipState>;
}>('orvanta:chat:group-history-access:v1:', 'account');
