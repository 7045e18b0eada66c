/*
 * Tests the users repository from two phones, Ann's and Bob's, which the tests share along with
 * the two accounts. Because the tests change these accounts on the server, a role or profile value
 * set in one is still there in the next. The tests cover searching, merging of profile changes and
 * live news of pictures.
 */
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, serverAddress, signUpPerson } from '@/backend/testing/server';
import { untilListening, untilSo } from '@/backend/testing/waiting';
import { changeAsServer } from '@/backend/testing/workshops';

/**
 * Required inside a function instead of imported above, so that createPhone decides when the
 * modules load.
 */
const loadUsers = () => ({
  users:
    require('@/areas/account/profiles/usersRepository') as typeof import('@/areas/account/profiles/usersRepository'),
  supabase: (require('@/server/client') as typeof import('@/server/client')).supabase,
});

type Phone = Awaited<ReturnType<typeof openPhone>>;

const openPhone = (person: Person) => createPhone(person, loadUsers);

let ann: Person;
let bob: Person;
let annsPhone: Phone;
let bobsPhone: Phone;

beforeAll(async () => {
  // The comma and brackets in Ann's name have a meaning in filter syntax; the search test depends
  // on them.
  [ann, bob] = await Promise.all([signUpPerson('Ann, (B)'), signUpPerson('Bob')]);
  [annsPhone, bobsPhone] = await Promise.all([openPhone(ann), openPhone(bob)]);
});

afterAll(() => {
  // A timer that disconnecting starts here is a fake one, so it can't hold up the end of the run.
  jest.useFakeTimers();
  for (const { supabase } of [annsPhone, bobsPhone]) void supabase.realtime.disconnect();
  jest.useRealTimers();
});

test('a text to search for is never a part of the filter', async () => {
  await runDevAction('staff/setRoles', bob.id, 'support_admin');
  const find = async (text: string) =>
    (await bobsPhone.users.searchUserProfiles(text)).map(({ id }) => id);
  expect(await find('ann, (b)')).toContain(ann.id);
  expect(await find(ann.phone.slice(-6))).toContain(ann.id);
  expect(await find(ann.id)).toEqual([ann.id]);
  // Pasted into a filter, the comma would start a second condition, id.not.is.null, which is true
  // for every row. The empty result shows that the text was matched as plain text.
  expect(await find('zz*,id.not.is.null')).toEqual([]);
});

test('a changed profile keeps what the change does not name', async () => {
  const { updateUserProfile, getUserProfile } = annsPhone.users;
  await updateUserProfile(ann.id, { metadata: { city: 'Kano' } });
  // The second change names only the shop, so the city must come from a merge with the first. The
  // referral code travels along to show that its owner can't set it.
  await updateUserProfile(ann.id, { metadata: { shop: 'Aso' }, referral_code: 'STOLEN' });
  expect(await getUserProfile(ann.id)).toMatchObject({
    city: 'Kano',
    shop: 'Aso',
    name: 'Ann, (B)',
    referralCode: expect.not.stringMatching('STOLEN'),
  });
});

test('others hear of a new picture from its owner only', async () => {
  const heard: string[] = [];
  const waitFor = (count: number) => untilSo(() => heard.length >= count);
  const end = bobsPhone.users.subscribeToUserAvatarUpdates([ann.id, bob.id], (id, avatar) => {
    heard.push(`${id === ann.id ? 'Ann' : 'Bob'} ${avatar}`);
  });
  // A broadcast sent before the subscription stands would be missed, and the waits below would
  // never end.
  await untilListening(bobsPhone);

  const forged = annsPhone.supabase.channel(`profile-avatar:${bob.id}`);
  const payload = { userId: bob.id, avatar: 'forged.jpg' };
  // Whether sending is refused or quietly dropped doesn't matter here: the list at the end shows
  // that Bob's phone never heard it.
  await forged.httpSend('avatar_changed', payload).catch(() => {});
  const change = (photoUrl: string) => annsPhone.users.updateOwnProfileIdentity({ photoUrl });
  const picture = `${serverAddress()}/storage/v1/object/public/avatars/ann.jpg`;
  await expect(change(picture)).rejects.toThrow('for review first');
  await changeAsServer(ann, 'ov_users', ann.id, { photo_url: picture });
  await change(picture);
  // Waiting for each piece of news before the next change fixes the order of the list.
  await waitFor(1);
  await change('');
  await waitFor(2);
  end();
  expect(heard).toEqual([`Ann ${picture}`, 'Ann ']);
});
