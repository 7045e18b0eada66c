/*
 * Tests how the phones of two connected people agree on conversation keys, replace them and hand
 * them on, using the real key modules with a test server. Each phone registers, resolves the key
 * for sending and looks up earlier versions through the small set of functions that `openPhone`
 * returns.
 */
import { randomBytes } from 'node:crypto';

import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';

/**
 * Required on call, not imported above: `keyRing` and `resolveKey` keep maps at module level,
 * which two phones of one person would otherwise share.
 */
const loadPhone = () => ({
  ...(require('./envelopes') as typeof import('./envelopes')),
  ...(require('./shareKeys') as typeof import('./shareKeys')),
  ...(require('./keyRing') as typeof import('./keyRing')),
  ...(require('./resolveKey') as typeof import('./resolveKey')),
});

let ann: Person;
let bob: Person;

beforeEach(async () => {
  [ann, bob] = await Promise.all([signUpPerson('Ann'), signUpPerson('Bob')]);
  await runDevAction('people/connect', ann.id, bob.id);
});

afterEach(() => jest.restoreAllMocks());

/** A phone with the keys of these two people's chat. */
async function openPhone(person: Person) {
  const keys = await createPhone(person, loadPhone);
  const chat = {
    me: person.id,
    isGroup: false,
    conversationId: [ann.id, bob.id].sort().join('_'),
    contactUid: person === ann ? bob.id : ann.id,
  };
  return {
    register: keys.registerThisPhone,
    /** The version for sending, and its key. */
    async resolve() {
      const ring = await keys.resolveKey(chat, await keys.openKeyRing(chat));
      return [ring.current, ring.keys.get(ring.current)] as const;
    },
    /** The key of an earlier version, as if the last request were long ago. */
    async find(version: number) {
      const ring = await keys.openKeyRing(chat);
      // Otherwise `findKeys` would skip a version that it missed less than three seconds ago.
      ring.misses.clear();
      await keys.findKeys(chat, ring, [version]);
      return ring.keys.get(version);
    },
    async publish(version: number, key: string) {
      const conversationId = await keys.rowIdOf(chat);
      await keys.publishKey(conversationId, version, key, await keys.listPhones(conversationId));
    },
    handOn: () => keys.shareKeys(person.id),
  };
}

test('two phones that look at the same moment agree on one key', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  await Promise.all([anns.register(), bobs.register()]);
  const [[version, key], found] = await Promise.all([anns.resolve(), bobs.resolve()]);
  expect(version).toBe(2);
  expect(found).toEqual([version, key]);
});

test('without a phone that could open a key, the one that both know serves until there is', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  // Resolving registers Ann's phone, but Bob has none yet, so nothing is published and the derived
  // version 1 stays current.
  expect((await anns.resolve())[0]).toBe(1);
  const [version, key] = await bobs.resolve();
  expect(version).toBe(2);
  expect(await anns.resolve()).toEqual([version, key]);
});

test('a version that holds no key is passed over', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  await Promise.all([anns.register(), bobs.register()]);
  await bobs.publish(2, 'no key');
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  const [version, key] = await anns.resolve();
  // Version 2 is taken though it yields no key, so the next is 3. A 32-byte key is 43 Base64
  // characters and one "=".
  expect([version, key]).toEqual([3, expect.stringMatching(/^.{43}=$/)]);
  expect(await bobs.resolve()).toEqual([version, key]);
});

test('a new phone begins with a key of its own, and gets the earlier one from another', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  await bobs.register();
  const [, earlierKey] = await anns.resolve();
  const newPhone = await openPhone(bob);
  const [version, key] = await newPhone.resolve();
  // Version 2 was encrypted before this phone was registered. It can't open that one and publishes
  // version 3 for all registered phones, Bob's first one included.
  expect(version).toBe(3);
  expect(await newPhone.find(2)).toBeUndefined();

  // Ann's phone learns of the new version from a message.
  expect(await anns.find(3)).toBe(key);
  // Versions come from other people's phones, so an odd one must not find another version's key.
  expect(await anns.find(3.5)).toBeUndefined();
  await anns.handOn();
  expect(await newPhone.find(2)).toBe(earlierKey);
  expect(await bobs.resolve()).toEqual([3, key]);
  expect(await bobs.find(2)).toBe(earlierKey);
});

test('a new phone gets all earlier keys, also where there are more than the server names at once', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  await Promise.all([anns.register(), bobs.register()]);
  const last = 110;
  for (let version = 2; version <= last; version++) {
    await anns.publish(version, randomBytes(32).toString('base64'));
    await anns.find(version);
  }
  const newPhone = await openPhone(bob);
  // Registered only after the loop, so none of the 109 keys, versions 2 to 110, was encrypted for
  // it. `shareKeys` has to repeat its rounds until one hands on nothing.
  await newPhone.register();
  await anns.handOn();
  expect(await newPhone.find(2)).toBe(await anns.find(2));
});
