import { askApi, signUpPerson } from '@/backend/testing/server';
import { openStaffPhone } from '@/backend/testing/staffPhone';
import { until } from '@/backend/testing/waiting';

async function openLookup() {
  const phone = await openStaffPhone(
    'support_admin',
    () => require('./userLookup') as typeof import('./userLookup'),
  );
  return { ...phone, store: phone.userLookup(phone.page) };
}

const realFetch = globalThis.fetch;
afterEach(() => {
  globalThis.fetch = realFetch;
});

test('staff see how somebody uses Orvanta, and sign a lost phone out', async () => {
  const name = `Ada ${Math.random()}`;
  const ada = await signUpPerson(name);
  const { token } = ada;
  const { reply } = await askApi('/usage/open', { token, body: { networkType: '4g' } });
  const { id: usageSessionId } = reply.usageSession as { id: string };
  await askApi('/usage/area', { token, body: { usageSessionId, area: 'Calls' } });

  const { page, store, ...users } = await openLookup();
  store.setState({ search: name });
  await users.searchCommandCenterUsers(page);
  const states = ['devicesState', 'sessionsState', 'usageState', 'diagnosticsState'] as const;
  const seen = await until({ store }, (now) => states.every((state) => now[state] === 'ready'));
  const [device] = seen.devices;
  if (!device) throw new Error('The phone is missing.');
  const { device_id } = device;
  expect(seen).toMatchObject({
    selected: { id: ada.id },
    devices: [{ device_class: 'phone', is_active: true }],
    sessions: [{ device_id, revoked_at: null }],
    usageSessions: [{ id: usageSessionId, device_id, network_type: '4g', closed_at: null }],
    areaDurationBreakdown: [{ area: 'Calls' }],
    diagnostics: [],
  });

  await users.revokeCommandCenterUserDevice(page, device);
  expect(users.messages).toEqual(['phone revoked. The phone slot is available for replacement.']);
  expect(store.getState()).toMatchObject({
    devices: [{ is_active: false }],
    sessions: [{ revoked_at: expect.any(String) }],
  });
  expect((await askApi('/auth/iam/status', { token })).reply.code).toBe('DEVICE_REVOKED');
});

test('a late answer does not show with the next person', async () => {
  const [ada, bola] = [await signUpPerson('Ada Obi'), await signUpPerson('Bola Ade')];
  const { page, store, ...users } = await openLookup();
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  const late: Promise<Response>[] = [];
  globalThis.fetch = (...request) => {
    if (!String(request[0]).includes(`${ada.id}/sessions`)) return realFetch(...request);
    late.push(held.then(() => realFetch(...request)));
    return late[0] as Promise<Response>;
  };
  const select = async ({ phone }: typeof ada) => {
    store.setState({ search: phone });
    await users.searchCommandCenterUsers(page);
  };
  await select(ada);
  await select(bola);
  const { sessions } = await until({ store }, (now) => now.sessionsState === 'ready');
  release();
  await Promise.all(late);
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(store.getState().sessions).toBe(sessions);
});
