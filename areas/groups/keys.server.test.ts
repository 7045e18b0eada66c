/*
 * Tests how the phones of a group or a direct conversation share sealed keys: who may publish a
 * version, who receives it, and what puts the latest version out of use. Three phones are opened
 * and registered before each test, and each test then makes its own conversation, so no key
 * carries over. A founded group already has version 1, while the direct conversations here get
 * their first key as version 2.
 */
import { crossing } from '@/backend/testing/crossing';
import {
  fetchKey,
  foundGroup,
  invite,
  join,
  openPhone,
  type Phone,
  publishKey,
  refusal,
} from '@/backend/testing/groupPhones';
import { runDevAction } from '@/backend/testing/server';

let ann: Phone;
let bob: Phone;
let eve: Phone;

// The tests add devices, swap key pairs and remove accounts, so each one needs new phones.
// Registering comes first because others can seal a key only for a registered device.
beforeEach(async () => {
  [ann, bob, eve] = await Promise.all([openPhone('Ann'), openPhone('Bob'), openPhone('Eve')]);
  await Promise.all([ann.register(), bob.register(), eve.register()]);
});

/**
 * Connects the two people before Ann inserts the row. Sorting the ids makes the conversation key
 * the same whoever comes first: "b" and "a" give "a_b".
 */
async function openDirect(): Promise<string> {
  await runDevAction('people/connect', ann.id, bob.id);
  const conversation_key = [ann.id, bob.id].sort().join('_');
  const { data } = await ann.client
    .from('ov_conversations')
    .insert({ conversation_key })
    .select('id')
    .single()
    .throwOnError();
  return data?.id;
}

const published = refusal('This key version was already published.');
const sealedWrongly = refusal('A key is sealed by the own device, for active devices');

test('every phone of a group opens the key, which is published once per version', async () => {
  const group = await foundGroup(ann, bob, eve);
  const key = await fetchKey(ann, group, 1);
  expect([await fetchKey(bob, group, 1), await fetchKey(eve, group, 1)]).toEqual([key, key]);
  // Whoever knows the key may hand it on, but replaces nobody's.
  await publishKey(bob, group, 1);
  expect(await fetchKey(eve, group, 1)).toBe(key);
  // The latest version is 1, so 3 would leave a gap.
  await expect(publishKey(bob, group, 3)).rejects.toMatchObject(refusal('next key version is 2'));

  // Fay has a registered device but never joins the group. An envelope for her device is refused,
  // and so is her own request for the key.
  const fay = await openPhone('Fay');
  const fays = await fay.register();
  const publish = (phone: Phone, envelopes: ReturnType<Phone['seal']>) =>
    phone.groups.publishGroupCryptoKey(group, 2, envelopes);
  await expect(publish(ann, ann.seal(key ?? '', [fays]))).rejects.toMatchObject(sealedWrongly);
  // The recipients are right this time, but Bob's device did the sealing, so Ann can't publish
  // these envelopes as hers.
  const borrowed = bob.seal(key ?? '', await ann.groups.listGroupMemberCryptoKeys(group));
  await expect(publish(ann, borrowed)).rejects.toMatchObject(sealedWrongly);
  await expect(fetchKey(fay, group, 1)).rejects.toMatchObject(
    refusal('Active group membership is required'),
  );
});

test('of two phones that publish a version at the same time, one makes its key', async () => {
  const group = await foundGroup(ann, bob, eve);
  const phones = await ann.groups.listGroupMemberCryptoKeys(group);
  // This one doesn't know of Bob's phone yet.
  const own = phones.filter(({ user_id }) => user_id === ann.id);
  // This call goes straight to SQL, so the envelopes are passed as JSON text. They are sealed for
  // Ann's devices alone.
  const envelopes = JSON.stringify(ann.seal(ann.crypto.generateGroupKey(), own));
  const sql = 'select ov_crypto_publish_group_key($1, $2, 2, $3)';
  const answer = await crossing({ by: ann, sql, values: [ann.token, group, envelopes] }, () =>
    publishKey(bob, group, 2),
  );
  expect(answer).toMatchObject({ reason: published });
  // Ann's version stands and Bob's attempt was refused. Since she sealed it without his phone, he
  // finds no envelope and must not take his own key for the valid one.
  expect(await fetchKey(bob, group, 2)).toBeFalsy();
});

test('nobody makes the others seal keys for any number of phones, or new ones all the time', async () => {
  const conversationId = await openDirect();
  const { publicKey } = bob.device;
  const register = (phone: number) =>
    bob.groups.registerDeviceCryptoKey({
      ...{ deviceId: `phone ${phone}`, platform: 'android', publicKey },
    });
  // Together with the phone registered before the test, these 23 make 24 devices. One more new
  // device is refused, but registering a known one again with the same key still works. Ann is
  // then given only 20 of Bob's 24 devices to seal for.
  for (let phone = 1; phone < 24; phone++) await register(phone);
  await expect(register(24)).rejects.toMatchObject(refusal('too often'));
  await register(23);
  const keys = await ann.groups.listGroupMemberCryptoKeys(conversationId);
  expect(keys.filter(({ user_id }) => user_id === bob.id)).toHaveLength(20);
});

test('whoever joins or leaves a group takes the key out of use, as a new phone does', async () => {
  const group = await foundGroup(ann, bob, eve);
  // The active version comes first, the latest second. [0, 1] means that version 1 was the last
  // one, is no longer valid, and has to be followed by version 2.
  const versions = async () => [
    await ann.groups.getActiveGroupCryptoKeyVersion(group),
    await ann.groups.getLatestGroupCryptoKeyVersion(group),
  ];
  expect(await versions()).toEqual([1, 1]);
  // Bob's phone follows its own row to learn of new keys.
  const bobsRow = async () =>
    (await bob.client.from('ov_conversation_members').select().eq('conversation_id', group)).data;
  const [before] = (await bobsRow()) ?? [];
  await ann.groups.removeGroupMember(group, eve.id);
  expect(await versions()).toEqual([0, 1]);
  const [after] = (await bobsRow()) ?? [];
  // Both times are copied from the new row, so the comparison holds all other columns to their old
  // values. The line after it shows that `members_changed_at` did move, which is the signal Bob's
  // phone waits for.
  const { changed_at, members_changed_at } = after;
  expect(after).toEqual({ ...before, changed_at, members_changed_at });
  expect(members_changed_at).not.toBe(before.members_changed_at);
  const key = await publishKey(bob, group, 2);
  expect(await versions()).toEqual([2, 2]);
  expect(await fetchKey(ann, group, 2)).toBe(key);

  // New phones may be off for days, but must be able to read what is written meanwhile.
  const dan = await openPhone('Dan');
  await invite(ann, dan, group);
  await join(dan, group);
  expect(await versions()).toEqual([0, 2]);
  expect(await publishKey(ann, group, 3)).toBe(await fetchKey(dan, group, 3));
  // What was written before Dan joined stays closed to him, whoever would hand it on.
  const dans = (await dan.groups.listGroupMemberCryptoKeys(group)).filter(
    ({ user_id }) => user_id === dan.id,
  );
  await expect(
    bob.groups.publishGroupCryptoKey(group, 2, bob.seal(key, dans)),
  ).rejects.toMatchObject(sealedWrongly);
  // This is another phone of Dan's own account. The members stay the same, yet its registration
  // alone puts version 3 out of use.
  const second = await openPhone(dan);
  await second.register();
  expect(await versions()).toEqual([0, 3]);
  expect(await publishKey(ann, group, 4)).toBe(await fetchKey(second, group, 4));
  await runDevAction('people/remove', bob.id);
  expect(await versions()).toEqual([0, 4]);
});

test('a direct key reaches a new phone through one that has it, and through no other', async () => {
  const direct = await openDirect();
  const key = await publishKey(ann, direct, 2);
  // Bob's phone made a key at the same time, and has to use the first one instead.
  await expect(publishKey(bob, direct, 2)).rejects.toMatchObject(published);
  expect(await fetchKey(bob, direct, 2)).toBe(key);

  // Bob's second phone has no envelope and can't help itself by publishing a key of its own under
  // the same version.
  const secondPhone = await openPhone(bob);
  const added = await secondPhone.register();
  expect(await fetchKey(secondPhone, direct, 2)).toBeNull();
  await expect(publishKey(secondPhone, direct, 2)).rejects.toMatchObject(published);
  const recipients = await bob.groups.listGroupMemberCryptoKeys(direct);
  expect(recipients).toContainEqual(expect.objectContaining({ id: added.id, status: 'active' }));
  // Publishing version 2 again is accepted here because Bob seals the key that is already in use.
  // It adds an envelope for his second phone and leaves the key that Ann opens unchanged.
  await bob.groups.publishGroupCryptoKey(direct, 2, bob.seal(key, recipients));
  expect(await fetchKey(secondPhone, direct, 2)).toBe(key);
  expect(await fetchKey(ann, direct, 2)).toBe(key);
});

test('a phone with a new key pair starts again without what it cannot open', async () => {
  const direct = await openDirect();
  await publishKey(ann, direct, 2);
  // Eve's public key is well formed and differs from the one Bob registered, which is all this
  // test needs.
  const { publicKey } = eve.device;
  const renewed = await bob.groups.registerDeviceCryptoKey({
    deviceId: bob.deviceId,
    platform: 'android',
    publicKey,
  });
  expect(renewed.public_encryption_key).toBe(publicKey);
  // The old envelope was sealed for the former key pair, so the phone gets null instead of
  // something it can't open.
  expect(await bob.groups.getMyGroupCryptoEnvelope(direct, 2, bob.deviceId)).toBeNull();
  await expect(
    bob.groups.registerDeviceCryptoKey({ deviceId: 'x', platform: 'android', publicKey: 'short' }),
  ).rejects.toMatchObject(refusal('This device key cannot be used.'));
});
