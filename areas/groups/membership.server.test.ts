/*
 * Tests the rules of membership with several phones: founding a group, inviting and answering,
 * what each role may do, how people get out, and what each member sets for himself. Ann, Bob and
 * Eve are opened once and shared by all tests, while each test makes a group of its own. Dan and
 * Fay are opened where somebody is needed who has no connection, no key or no membership yet. Most
 * refusals are matched by their wording, because the text tells people the reason.
 */
import {
  connect,
  foundGroup,
  invite,
  inviteAll,
  join,
  openPhone,
  type Phone,
  refusal,
} from '@/backend/testing/groupPhones';
import { runDevAction } from '@/backend/testing/server';

let ann: Phone;
let bob: Phone;
let eve: Phone;

// Once is enough, since no test relies on another's group. The account that gets removed further
// down is Dan's, so these three last until the end.
beforeAll(async () => {
  [ann, bob, eve] = await Promise.all([openPhone('Ann'), openPhone('Bob'), openPhone('Eve')]);
});

const noMember = 'Active group membership is required';
const managersOnly = 'Only the Group Owner or an Admin can do this.';
const ownerOnly = 'Only the Group Owner can do this.';

test('a group is created once per token, and its people are asked first', async () => {
  const same = { creationToken: 'one attempt', invitationExpiryHours: 24 };
  // Three attempts with the same token run at once, like a request that is repeated before its
  // answer arrives. All of them return one group id, and there are two invitations afterwards, not
  // six.
  const attempts = [0, 1, 2].map(() => inviteAll(ann, [bob, eve], same));
  const [group = '', ...repeated] = await Promise.all(attempts);
  expect(repeated).toEqual([group, group]);
  expect(await ann.groups.listGroupInvitations(group)).toHaveLength(2);
  // The list has exactly one entry: invited people aren't members until they accept.
  expect(await ann.groups.listGroupMembers(group)).toMatchObject([
    { user_id: ann.id, group_role: 'owner', member_status: 'active' },
  ]);
  await expect(inviteAll(ann, [bob])).rejects.toMatchObject(refusal('Select at least two people'));
  await expect(inviteAll(ann, [bob, ann])).rejects.toMatchObject(
    refusal('You are already the Group Owner'),
  );
  // The name has three characters as typed but only one without the spaces, which is below the
  // minimum of 2.
  await expect(inviteAll(ann, [bob, eve], { groupName: ' A ' })).rejects.toMatchObject(
    refusal('Group name must be between 2 and 80 characters.'),
  );
  await expect(inviteAll(ann, [bob, eve], { description: 'long'.repeat(200) }))
    .rejects //
    .toMatchObject(refusal('Group purpose must be 500 characters or fewer.'));

  const dan = await openPhone('Dan');
  // Dan is refused twice in the same words, first because he and Ann aren't connected, then
  // because he has blocked her. Ann can't tell from the message that she is blocked.
  const inviteDan = () =>
    ann.groups.inviteGroupMember({ conversationId: group, invitedUserId: dan.id });
  const unreachable = refusal('Dan cannot be invited at the moment.');
  await expect(inviteDan()).rejects.toMatchObject(unreachable);
  await connect(ann, dan);
  const settings = { owner_uid: dan.id, contact_uid: ann.id, blocked: true };
  await dan.client.from('ov_chat_settings').upsert(settings).throwOnError();
  await expect(inviteDan()).rejects.toMatchObject(unreachable);

  const [invitation] = await bob.groups.listMyGroupInvitations('pending');
  expect(invitation).toMatchObject({
    group_name: 'Choir',
    inviter_display_name: 'Ann',
    invitation_status: 'pending',
    purpose: 'Singing together',
  });
  // The invitation itself shows Bob the name and purpose, but the group's own details stay closed
  // until he has joined.
  await expect(bob.groups.getGroupInfo(group)).rejects.toMatchObject(refusal(noMember));
});

test('an invitation is answered once, by the invited person with a phone that has a key', async () => {
  // Dan's phone is deliberately not registered yet, so that his first attempt to accept fails for
  // want of a key.
  const dan = await openPhone('Dan');
  const group = await inviteAll(ann, [dan, eve]);
  const [invitation] = await dan.groups.listMyGroupInvitations();
  const id = invitation?.invitation_id ?? '';
  const answer = (phone: Phone, accept: boolean) =>
    phone.groups.respondToGroupInvitation(id, accept);

  expect(await eve.groups.getMyGroupInvitation(id)).toBeNull();
  await expect(answer(eve, true)).rejects.toMatchObject(
    refusal('no longer belongs to this account'),
  );
  await expect(answer(dan, true)).rejects.toMatchObject(refusal('ORVANTA_GROUP_UPGRADE_REQUIRED'));
  await dan.register();
  await answer(dan, true);
  // Repeating the acceptance must not fail or count twice: below there are two members, Ann and
  // Dan, and a single "member_joined" event.
  await answer(dan, true);
  await expect(answer(dan, false)).rejects.toMatchObject(refusal('already been decided'));
  expect(await dan.groups.listGroupMembers(group)).toHaveLength(2);
  expect(await dan.groups.listGroupSystemEvents(group)).toMatchObject([
    { event_type: 'member_joined', subject_display_name: 'Dan' },
  ]);

  // Eve's invitation is still open, so inviting her again returns the same id. Only after it has
  // been revoked does another call create a new one.
  const again = { conversationId: group, invitedUserId: eve.id };
  const first = (await ann.groups.listGroupInvitations(group)).find(
    (one) => one.invited_user_id === eve.id,
  );
  expect(await ann.groups.inviteGroupMember(again)).toBe(first?.invitation_id);
  await ann.groups.revokeGroupInvitation(first?.invitation_id ?? '');
  expect((await eve.groups.getMyGroupInvitation(first?.invitation_id ?? ''))?.invitation_status) //
    .toBe('cancelled');
  expect(await ann.groups.inviteGroupMember(again)).not.toBe(first?.invitation_id);
  // 90 days are 2160 hours, so 2161 is the first value above the limit.
  await expect(
    ann.groups.inviteGroupMember({ ...again, expiresInHours: 2161 }),
  ).rejects.toMatchObject(refusal('Invitation expiry must be between 1 hour and 90 days.'));

  const last = await ann.groups.inviteGroupMember(again);
  // Ends the invitation at once instead of waiting for its time to pass. Eve can't accept it any
  // more, and her membership state names the reason.
  await runDevAction('conversations/expire', group);
  await expect(eve.groups.respondToGroupInvitation(last, true)).rejects.toMatchObject(
    refusal('can no longer be accepted'),
  );
  expect(await eve.groups.getGroupMembershipState(group)).toMatchObject({
    member_status: 'expired',
  });
});

test('each role does what it may, and is told why it may not do more', async () => {
  const [dan, fay] = await Promise.all([openPhone('Dan'), openPhone('Fay')]);
  const group = await foundGroup(ann, bob, eve, dan);
  // Bob is the one who invites Fay below, so the connection has to be his.
  await connect(bob, fay);
  await ann.groups.setGroupMemberRole(group, bob.id, 'administrator');

  type Act = (phone: Phone) => Promise<unknown>;
  const invite: Act = ({ groups }) =>
    groups.inviteGroupMember({ conversationId: group, invitedUserId: fay.id });
  // Each row holds an act, the refusal an administrator gets and the refusal a plain member gets;
  // null means that the act has to succeed. Successful acts really change the group, and the
  // checks after the loop read the name, purpose and image that Bob has set.
  const acts: [Act, string | null, string | null][] = [
    [({ groups }) => groups.updateGroupName(group, ' Band '), null, managersOnly],
    [({ groups }) => groups.updateGroupPurpose(group, 'Noise'), null, managersOnly],
    [({ groups }) => groups.updateGroupImage(group, 'https://a/b'), null, managersOnly],
    [invite, null, managersOnly],
    [({ groups }) => groups.listGroupInvitations(group), null, managersOnly],
    [({ groups }) => groups.listGroupHistoryRequests(group), null, managersOnly],
    [({ groups }) => groups.removeGroupMember(group, ann.id), 'cannot be removed', managersOnly],
    [({ groups }) => groups.setGroupMemberRole(group, dan.id, 'member'), ownerOnly, ownerOnly],
    [({ groups }) => groups.deleteGroupForEveryone(group, 'Band'), ownerOnly, ownerOnly],
  ];
  for (const [act, toAdministrator, toMember] of acts) {
    // Bob goes first, so Eve's attempt meets a group that he may already have changed. Her refusal
    // must come from her role.
    for (const [phone, reason] of [
      [bob, toAdministrator],
      [eve, toMember],
    ] as const) {
      if (reason) await expect(act(phone)).rejects.toMatchObject(refusal(reason));
      else await act(phone);
    }
    // Fay stays outside even after Bob has invited her, because she never accepts.
    await expect(act(fay)).rejects.toMatchObject(refusal(noMember));
  }
  // Eve reads the table directly here. Fay's invitation is in it too, but a plain member sees just
  // the one addressed to herself.
  const invitations = eve.client.from('ov_group_invitations').select('invited_user_id');
  expect((await invitations.eq('conversation_id', group)).data).toEqual([
    { invited_user_id: eve.id },
  ]);
  expect(await eve.groups.getGroupInfo(group)).toMatchObject({
    caller_group_role: 'member',
    group_name: 'Band',
    purpose: 'Noise',
    creator_display_name: 'Ann',
    group_image_url: 'https://a/b',
  });
  await expect(bob.groups.updateGroupPurpose(group, 'x'.repeat(501))).rejects.toMatchObject(
    refusal('500'),
  );

  // Bob may remove Dan, a plain member. Once Eve is an administrator as well, removing her is up
  // to the owner.
  await bob.groups.removeGroupMember(group, dan.id);
  await ann.groups.setGroupMemberRole(group, eve.id, 'administrator');
  await expect(bob.groups.removeGroupMember(group, eve.id)).rejects.toMatchObject(
    refusal(ownerOnly),
  );
  // Neither the order nor additional events matter to this check.
  const events = await eve.groups.listGroupSystemEvents(group);
  expect(events.map((event) => event.event_type)).toEqual(
    expect.arrayContaining([
      'group_renamed',
      'purpose_changed',
      'member_removed',
      'admin_promoted',
    ]),
  );
});

test('phones of those who left, were removed or lost the group learn why they are out', async () => {
  const group = await foundGroup(ann, bob, eve);
  const stateOf = ({ groups }: Phone) => groups.getGroupMembershipState(group);
  expect(await stateOf(bob)).toMatchObject({
    member_status: 'active',
    group_active: true,
    group_role: 'member',
    can_send: true,
    is_creator: false,
    has_history_gap: false,
    approved_history_ranges: [],
    latest_history_request: null,
  });
  // Null means that the person never belonged to the group, as opposed to a state such as "left"
  // or "removed".
  expect(await stateOf(await openPhone('Fay'))).toBeNull();

  await expect(ann.groups.leaveGroup(group)).rejects.toMatchObject(
    refusal('The Group Owner cannot leave'),
  );
  await bob.groups.leaveGroup(group);
  expect(await stateOf(bob)).toMatchObject({ member_status: 'left', can_send: false });
  // After leaving, Bob can still ask for his own state, but no longer for the list of members.
  await expect(bob.groups.listGroupMembers(group)).rejects.toMatchObject(refusal(noMember));
  expect(await bob.groups.recoverGroupAccountState()).not.toMatchObject({
    groups: expect.arrayContaining([expect.objectContaining({ conversation_id: group })]),
  });

  // He can still read what was written during his first membership.
  const before = (await stateOf(bob))?.joined_at;
  // Joining again starts a new membership. The start of the old one, kept in `before`, has to come
  // back as the beginning of a range he may read.
  await invite(ann, bob, group);
  await join(bob, group);
  expect(await stateOf(bob)).toMatchObject({
    member_status: 'active',
    approved_history_ranges: [{ from: before }],
  });

  // Deleting requires the group's exact name, which is "Choir" here, so "Quire" must leave the
  // group in place.
  await expect(ann.groups.deleteGroupForEveryone(group, 'Quire')).rejects.toMatchObject(
    refusal('exact'),
  );
  await ann.groups.deleteGroupForEveryone(group, 'Choir');
  expect(await stateOf(eve)).toMatchObject({ member_status: 'removed', group_active: false });
  // Eve is no longer a member but can still read the events, newest first, and so learns that the
  // group was deleted.
  const [last] = await eve.groups.listGroupSystemEvents(group);
  expect(last?.event_type).toBe('group_deleted');
});

test('a group outlives the account of its owner', async () => {
  const dan = await openPhone('Dan');
  const group = await foundGroup(dan, bob, eve);
  // The promotion decides who follows: once Dan's account is gone, Eve is the owner and Bob
  // remains a member.
  await dan.groups.setGroupMemberRole(group, eve.id, 'administrator');
  await runDevAction('people/remove', dan.id);
  expect(await bob.groups.listGroupMembers(group)).toMatchObject([
    { user_id: eve.id, group_role: 'owner' },
    { user_id: bob.id, group_role: 'member' },
  ]);
});

test('what a member chose for a group is his own, and the rest stays as it was', async () => {
  const group = await foundGroup(ann, bob, eve);
  // Each call names one setting only. The second must not put `muted` back to false.
  await bob.groups.setGroupPersonalPreferences(group, { muted: true });
  await bob.groups.setGroupPersonalPreferences(group, { archived: true });
  expect(await bob.groups.getGroupPersonalPreferences(group)).toEqual({
    muted: true,
    archived: true,
  });
  // Eve has chosen nothing, so she gets the defaults, untouched by Bob's choices.
  expect(await eve.groups.getGroupPersonalPreferences(group)).toEqual({
    muted: false,
    archived: false,
  });
});
