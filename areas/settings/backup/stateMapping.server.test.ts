/*
 * Tests how a person's contacts, calls and settings travel between phones by way of the server.
 * Each test signs people up, opens phones for them and changes something locally; nothing is
 * expected on another phone until both have synchronized. Some tests also watch or break the calls
 * to the server, to see what is sent and what a failure leaves behind.
 */
import { createPhone } from '@/backend/testing/phone';
import { type Person, signUpPerson } from '@/backend/testing/server';
import type { CallRecord } from '@/contract/calls';

/**
 * Required inside a function and not imported above, because one test opens several phones, and
 * each needs a store and contacts of its own.
 */
const loadPhone = () => ({
  ...(require('./stateMapping') as typeof import('./stateMapping')),
  ...(require('@/areas/people/contacts/localContacts') as typeof import('@/areas/people/contacts/localContacts')),
  ...(require('@/areas/calls/recent/recentCalls') as typeof import('@/areas/calls/recent/recentCalls')),
  store: (require('@/store/appStore') as typeof import('@/store/appStore')).useAppStore,
  server: require('@/server/client') as typeof import('@/server/client'),
});

async function openPhone(person: Person) {
  const phone = await createPhone(person, loadPhone);
  return {
    ...phone,
    sync: () => phone.synchronizeStateMapping(person.id),
    // Sorted, so that the tests don't depend on the order in which contacts are kept.
    names: async () => (await phone.loadLocalContacts(person.id)).map(({ name }) => name).sort(),
    preferences: phone.store.getState,
  };
}

const ben = { ovUserId: 'ben', name: 'Ben', phone: '+2348030000002' };
const cleo = { ovUserId: 'cleo', name: 'Cleo', phone: '+2348030000003' };

test('a new phone gets the state of the old one, and later changes go both ways', async () => {
  const ann = await signUpPerson('Ann');
  const old = await openPhone(ann);
  await old.saveLocalContacts(ann.id, [ben]);
  await old.upsertLocalCallHistory(ann.id, [{ callId: 'call', createdAt: 1000 } as CallRecord]);
  old.preferences().setCallWaitingSeconds(25);
  old.preferences().setBlockCellularDuringOrvantaCall(true);
  await old.sync();

  // The same person on a second phone, which has nothing of its own before it synchronizes.
  const found = await openPhone(ann);
  await found.sync();
  expect(await found.names()).toEqual(['Ben']);
  expect(await found.loadLocalCallHistory(ann.id)).toMatchObject([{ callId: 'call' }]);
  expect(found.preferences()).toMatchObject({
    callWaitingSeconds: 25,
    blockCellularDuringOrvantaCall: true,
  });

  // Back to what it was at first, while the other phone changes something else.
  found.preferences().setBlockCellularDuringOrvantaCall(false);
  await found.deleteLocalContact(ann.id, 'ben');
  old.preferences().setCallWaitingSeconds(30);
  await old.upsertLocalContact(ann.id, cleo);
  // Two rounds, because the old phone goes first: it can only learn in its second turn what the
  // other one sent in between.
  for (const phone of [old, found, old, found]) await phone.sync();
  for (const phone of [old, found]) {
    expect(phone.preferences()).toMatchObject({
      callWaitingSeconds: 30,
      blockCellularDuringOrvantaCall: false,
    });
  }
  // Deleting a contact on one phone doesn't take it from another that still has it. The old phone
  // keeps Ben, and the one that deleted him doesn't get him back.
  expect(await found.names()).toEqual(['Cleo']);
  expect(await old.names()).toEqual(['Ben', 'Cleo']);
});

test('a new phone that could not ask for the state leaves it alone', async () => {
  const ann = await signUpPerson('Ann');
  const old = await openPhone(ann);
  await old.saveLocalContacts(ann.id, [ben]);
  await old.sync();
  const found = await openPhone(ann);
  // Only the first call fails. Had the empty phone then passed for the person's real state, the
  // second attempt would no longer find Ben.
  const rpc = jest.spyOn(found.server.supabase, 'rpc').mockRejectedValueOnce(new Error('Offline'));
  await expect(found.sync()).rejects.toThrow('Offline');
  rpc.mockRestore();
  await found.sync();
  expect(await found.names()).toEqual(['Ben']);
});

test("who signs in meanwhile does not get the person's contacts", async () => {
  const [ann, bola] = [await signUpPerson('Ann'), await signUpPerson('Bola')];
  const phone = await openPhone(ann);
  await phone.saveLocalContacts(ann.id, [ben]);
  // Not awaited yet, so that the other person signs in while the work is still under way.
  const syncing = phone.sync();
  phone.preferences().setUser({ uid: bola.id, ovUserId: bola.id, apiSessionToken: bola.token });
  await syncing;
  // A fresh phone shows what the server holds for Bola. Had Ann's contacts been saved under the
  // new session, Ben would turn up here.
  const bolas = await openPhone(bola);
  await bolas.sync();
  expect(await bolas.names()).toEqual([]);
});

test('another look at the contacts sends nothing, and a change only itself', async () => {
  const ann = await signUpPerson('Ann');
  const phone = await openPhone(ann);
  await phone.saveLocalContacts(ann.id, [ben, cleo]);
  await phone.sync();
  // Set up after the first synchronization, so that only later calls are counted.
  const rpc = jest.spyOn(phone.server.supabase, 'rpc');
  // Only calls that write count; reading the state is allowed at any time.
  const saved = () => rpc.mock.calls.filter(([name]) => /(save|change)_my_state/.test(name));
  // A note that concerns this phone alone. It alters every contact, yet must not count as a change
  // worth sending.
  const localMetadata = { lifecycleCheckedAt: Date.now() };
  await phone.updateLocalContacts(ann.id, (contacts) =>
    contacts.map((one) => ({ ...one, localMetadata: { ...one.localMetadata, ...localMetadata } })),
  );
  await phone.sync();
  expect(saved()).toEqual([]);
  await phone.deleteLocalContact(ann.id, 'ben');
  await phone.sync();
  // The spy has seen no other write, so this one is the deletion. It names Ben and not Cleo, which
  // shows that the list isn't sent as a whole.
  expect(saved()).toHaveLength(1);
  expect(JSON.stringify(saved())).toContain('Ben');
  expect(JSON.stringify(saved())).not.toContain('Cleo');
  // The deletion must also have reached the server: a phone that never had Ben gets only Cleo.
  const found = await openPhone(ann);
  await found.sync();
  expect(await found.names()).toEqual(['Cleo']);
});
