/*
 * Checks what the group functions send to the server and what they make of its answers. The
 * client's rpc method is replaced by a mock, so no request leaves the test; the signed-in user
 * comes from the app's store.
 */
import { supabase } from '@/server/client';
import { useAppStore } from '@/store/appStore';
import * as groups from './groupService';

const ann = '1f0e7a52-7d3c-4a51-9b1e-0c6c7d1b2a01';
/**
 * A version 1 UUID, as the first digit of its third part shows. The refusal test below turns it
 * into version 6.
 */
const bob = '2f0e7a52-7d3c-1a51-ab1e-0c6c7d1b2a02';
const rpc = jest.spyOn(supabase, 'rpc');
const answer = (data: unknown) => rpc.mockResolvedValue({ data, error: null } as never);

beforeEach(() => {
  // Also forgets earlier calls, without which the check that nothing was asked would fail after
  // other tests.
  rpc.mockReset();
  answer(null);
  // The blanks around the token are deliberate: each call is expected to send it trimmed.
  useAppStore.setState({ user: { uid: ann, ovUserId: ann, apiSessionToken: ' token ' } });
});

// Each row has a title, a call and the arguments that matter. Numbers are brought into range: 500
// messages become 200, 0 falls back to 40, and 5.9 is cut to 5.
test.each<[string, () => Promise<unknown>, object]>([
  ['a limit above the most', () => groups.listGroupMessages('g', 500), { p_limit: 200 }],
  ['no limit', () => groups.listGroupMessages('g', 0), { p_limit: 40, p_before: null }],
  ['an odd limit', () => groups.listGroupReceiptSummary('g', Number.NaN), { p_limit: 100 }],
  ['no longer typing', () => groups.setGroupTyping('g', -5), { p_typing_at: 0 }],
  ['typing', () => groups.setGroupTyping('g', 5.9), { p_typing_at: 5 }],
  ['only a purpose', () => groups.updateGroupPurpose('g', 'a'), { p_description: 'a' }],
  ['an empty description', () => groups.updateGroupPurpose('g', 'a', ''), { p_description: '' }],
  [
    'a preference switched off',
    () => groups.setGroupPersonalPreferences('g', { muted: false }),
    { p_muted: false, p_archived: null },
  ],
  [
    'members chosen twice, blanks and numbers',
    () =>
      groups.createGroupAtomic({
        creationToken: 't',
        groupName: 'Team',
        memberUserIds: [bob, ' ', 7, bob],
      }),
    { p_member_user_ids: [bob], p_group_type: 'private', p_invitation_expiry_hours: 72 },
  ],
])('%s reaches the server as it takes it', async (_name, ask, sent) => {
  await ask();
  expect(rpc).toHaveBeenCalledWith(
    expect.any(String),
    expect.objectContaining({ p_session_token: 'token', ...sent }),
  );
});

// Faulty ids and a missing session have to be rejected before any request is made.
test('nothing is asked without a session or for somebody who is no user', async () => {
  const versionSix = bob.replace('-1a51-', '-6a51-');
  await expect(groups.addInitialGroupMembers('g', [versionSix])).rejects.toThrow(
    'A selected group member does not have a canonical Orvanta user ID',
  );
  await expect(
    groups.inviteGroupMember({ conversationId: 'g', invitedUserId: ' ' }),
  ).rejects.toThrow('Orvanta user ID is required');
  useAppStore.setState({ user: null });
  await expect(groups.getGroupInfo('g')).rejects.toThrow('session is required');
  expect(rpc).not.toHaveBeenCalled();
});

test('answers become numbers and single rows, and refusals pass as they are', async () => {
  answer('2');
  expect(await groups.getActiveGroupCryptoKeyVersion('g')).toBe(2);
  // A negative version counts as 0, and an empty list of rows as null.
  answer(-1);
  expect(await groups.getLatestGroupCryptoKeyVersion('g')).toBe(0);
  answer([]);
  expect(await groups.getMyGroupInvitation('i')).toBeNull();
  const error = new Error('Active group membership is required');
  rpc.mockResolvedValue({ data: null, error } as never);
  await expect(groups.getGroupInfo('g')).rejects.toThrow(error.message);
});
