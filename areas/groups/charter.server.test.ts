import {
  connect,
  foundGroup,
  invite,
  join,
  openPhone,
  refusal,
} from '@/backend/testing/groupPhones';

test('a group can be founded with rules, and keeps its notices and tasks for members', async () => {
  const [ann, bob] = await Promise.all([openPhone('Ann'), openPhone('Bob')]);
  await connect(ann, bob);
  const group = await ann.groups.createGroupWithMembers({
    groupName: 'Council',
    groupType: 'official',
    membershipRules: 'Elected',
    requiredRoles: ['chair'],
    memberUids: [bob.id],
  });
  expect(await ann.groups.getGroupDetails(group)).toMatchObject({
    group_name: 'Council',
    membership_policy: 'invite_only',
    membership_rules: 'Elected',
    required_roles: ['chair'],
  });
  const notice = { conversationId: group, title: 'Meeting', content: 'On Monday' };
  await expect(bob.groups.createGroupAnnouncement(notice)).rejects.toMatchObject(
    refusal('Active group membership is required'),
  );
  await join(bob, group);
  await ann.groups.createGroupAnnouncement(notice);
  await ann.groups.createGroupResponsibility({ ...notice, assignedUserId: bob.id });
  expect(await bob.groups.listGroupAnnouncements(group)).toMatchObject([{ title: 'Meeting' }]);
  expect(await bob.groups.listGroupResponsibilities(group)).toMatchObject([
    { assigned_user_id: bob.id, priority: 'normal' },
  ]);

  const dan = await openPhone('Dan');
  await connect(ann, dan);
  await ann.groups.addInitialGroupMembers(group, [dan.id]);
  expect(await dan.groups.listMyGroupInvitations('pending')).toHaveLength(1);
});

test('a member can also hand on the key of approved history', async () => {
  const people = await Promise.all(['Ann', 'Bob', 'Eve'].map(openPhone));
  const [ann, bob, eve] = people as [(typeof people)[0], (typeof people)[0], (typeof people)[0]];
  const group = await foundGroup(ann, bob, eve);
  await ann.groups.sendGroupMessage({
    conversationId: group,
    clientMessageId: 'first',
    encryptedText: 'OV2.a.b',
  });
  const dan = await openPhone('Dan');
  await invite(ann, dan, group);
  await join(dan, group);
  await dan.groups.requestPastGroupConversation(group);
  const [request] = await ann.groups.listGroupHistoryRequests(group);
  const id = request?.request_id ?? '';
  expect(await ann.groups.listHistoryKeyVersionsForRequest(id)).toEqual([1]);
  const [envelope] = ann.seal(ann.crypto.generateGroupKey(), [await dan.register()]);
  if (!envelope) throw new Error('Nothing was sealed.');
  const handOn = () => ann.groups.addHistoryKeyEnvelope(id, 1, envelope);
  await ann.groups.getMyGroupCryptoEnvelope(group, 1, ann.deviceId);
  await expect(handOn()).rejects.toMatchObject(refusal('was not approved'));
  await ann.groups.decideGroupHistoryRequest(id, true);
  await handOn();
  expect(await dan.groups.listMyHistoryKeyVersions(group)).toEqual([1]);
  // That key is no longer used for writing.
  expect(await ann.groups.getActiveGroupCryptoKeyVersion(group)).toBe(0);
});
