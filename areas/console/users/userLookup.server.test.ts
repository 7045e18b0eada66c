/*
 * Runs the user lookup of the console against a test server, with a real sign-up on one side and a
 * staff phone on the other. The first test follows one person from search through records to the
 * revoking of a device, and its steps build on each other. The second covers the ways in which a
 * person can be searched for. Both go through openLookup, which gives the module's functions
 * together with the store of the page.
 */
import { withClient } from '@/backend/hosted/databases';
import { askApi, signUpPerson } from '@/backend/testing/server';
import { openStaffPhone } from '@/backend/testing/staffPhone';
import { shortIds } from '@/base/inWords';
import { groupNumber } from '@/base/phoneCountries';

async function openLookup() {
  // Passed as a function, so that the module is loaded when openStaffPhone calls it and not when
  // the test file is read. The import above it would otherwise have to stand at the top.
  const phone = await openStaffPhone(
    'support_admin',
    () => require('./userLookup') as typeof import('./userLookup'),
  );
  return { ...phone, store: phone.userLookup(phone.page) };
}

test('staff see how somebody uses Orvanta, and sign a lost phone out', async () => {
  // The random part makes the name unique. The search must find exactly one person, because only
  // then is that person opened without a further choice.
  const name = `Ada ${Math.random()}`;
  const ada = await signUpPerson(name);
  const { token } = ada;
  const { reply } = await askApi('/usage/open', { token, body: { networkType: '4g' } });
  const { id: usageSessionId } = reply.usageSession as { id: string };
  await askApi('/usage/area', { token, body: { usageSessionId, area: 'Calls' } });

  const { page, store, ...users } = await openLookup();
  store.setState({ search: name });
  await users.searchCommandCenterUsers(page);
  const { selected } = store.getState();
  if (selected?.id !== ada.id) throw new Error('The only one who was found is not open.');
  const records = users.openUserRecords(selected);
  // Takes out what is not a list, so that the rest can be refreshed and read in the same way.
  const { close, id: _, ...lists } = records;
  await Promise.all(Object.values(lists).map((list) => list.refresh()));
  const rowsOf = (name: keyof typeof lists) => lists[name].store.getState().rows;
  const [device] = records.devices.store.getState().rows;
  if (!device) throw new Error('The phone is missing.');
  const { device_id } = device;
  expect(device).toMatchObject({ device_class: 'phone', is_active: true });
  expect(rowsOf('sessions')).toMatchObject([{ device_id, revoked_at: null }]);
  const usage = { id: usageSessionId, device_id, network_type: '4g', closed_at: null };
  expect(rowsOf('usageSessions')).toMatchObject([usage]);
  expect(rowsOf('areas')).toMatchObject([{ area: 'Calls' }]);
  // An empty list, not a missing one: the person has had no errors so far.
  expect(rowsOf('diagnostics')).toEqual([]);
  // The phone's battery has died.
  await withClient(process.env.TEST_SERVER_DATABASE ?? '', (client) =>
    client.query(`update ov_usage_sessions set seen_at = now() - interval '5 minutes'`),
  );
  // The server is asked again after the session has been silent for five minutes, and now gives a
  // closing time where it gave null before.
  await records.usageSessions.refresh();
  expect(rowsOf('usageSessions')).toMatchObject([{ closed_at: expect.any(String) }]);

  // Nothing is refreshed by hand after this, since the revoking itself reloads the devices and the
  // sessions that are checked next.
  await users.revokeCommandCenterUserDevice(page, records, device);
  expect(users.messages).toEqual(['phone revoked. The phone slot is available for replacement.']);
  expect(rowsOf('devices')).toMatchObject([{ is_active: false }]);
  expect(rowsOf('sessions')).toMatchObject([{ revoked_at: expect.any(String) }]);
  // The token from the sign-up is tried once more, to see that the server itself turns the phone
  // away.
  expect((await askApi('/auth/iam/status', { token })).reply.code).toBe('DEVICE_REVOKED');
  close();
});

test('people are found by how they give their name and number, and nobody stays open by mistake', async () => {
  const [ada, bola] = [await signUpPerson('Ada Obi'), await signUpPerson('Bọ́lá Adébọ̀wálé')];
  const { page, store, ...users } = await openLookup();
  const find = async (search: string) => {
    store.setState({ search });
    await users.searchCommandCenterUsers(page);
    return store.getState().selected?.id;
  };
  expect(await find(groupNumber(ada.phone))).toBe(ada.id);
  // The same number as it is dialled within the country, with 0 in place of +234.
  expect(await find(groupNumber(ada.phone.replace('+234', '0')))).toBe(ada.id);
  // Small letters, no accents and the names in reverse order must still lead to her.
  expect(await find('adebowale bola')).toBe(bola.id);
  expect(await find(shortIds(bola.id))).toBe(bola.id);
  // The search before had opened somebody, so this also proves that a search without a result
  // clears the selection.
  expect(await find('Nobody at all')).toBeUndefined();
});
