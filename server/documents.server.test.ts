/*
 * Runs the document collections as signed-up people on phones of their own: merging writes,
 * filtered queries, followed lists and refused writes. The tests share one table, so each marks
 * its rows with a random id or source and looks only for those. What a follower receives goes into
 * a store, on which `until` waits.
 */
import { createStore } from 'zustand/vanilla';

import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import type { DocumentSnapshot } from './documents';

const settings = 'orvanta_global_settings';

const ends: (() => void)[] = [];
afterEach(() => {
  // `splice(0)` empties the list as it hands it over, so a later test doesn't end the same things
  // again.
  for (const end of ends.splice(0)) end();
});

async function openCollection(person: Person) {
  const { sbSupabase, supabase } = await createPhone(person, () => ({
    ...(require('./documents') as typeof import('./documents')),
    ...(require('./client') as typeof import('./client')),
  }));
  ends.push(() => void supabase.realtime.disconnect());
  return sbSupabase().collection(settings);
}

async function openChief() {
  const chief = await signUpPerson('Chief');
  // Without this a person can read the table but not write to it, like the reader in the last
  // test.
  await runDevAction('staff/appoint', chief.id);
  return openCollection(chief);
}

test('a document keeps what a write does not name', async () => {
  const collection = await openChief();
  const id = `doc-${Math.random()}`;
  await collection.doc(id).set({ currency: 'NGN', metadata: { note: 'old' } }, { merge: true });
  const updatedAt = Date.parse('2026-05-04T03:02:01Z');
  // The first write inserted the row; this one updates it, and `set` reads the stored `metadata`
  // first to keep `note`. The time comes back both as `updated_at` and, still a number, in
  // `metadata`.
  await collection.doc(id).set({ vatPercent: '7.5', updatedAt }, { merge: true });

  const { docs } = await collection.where('id', '==', id).get();
  expect(docs[0]?.data()).toMatchObject({
    currency: 'NGN',
    vatPercent: '7.5',
    updated_at: '2026-05-04T03:02:01+00:00',
    metadata: { note: 'old', updatedAt },
  });
});

test('queries find documents by all their conditions', async () => {
  const collection = await openChief();
  const source = `test ${Math.random()}`;
  // The comma and quotes would split the list of an `in` filter if values weren't quoted there.
  // GHS is stored but not asked for below, USD the reverse.
  for (const currency of ['NGN', 'a, "b"', 'GHS']) await collection.add({ currency, source });
  const mine = collection.where('source', '==', source);
  const { docs } = await mine.where('currency', 'in', ['NGN', 'a, "b"', 'USD']).get();
  expect(docs.map((found) => found.data().currency).sort()).toEqual(['NGN', 'a, "b"']);
  expect(docs[0]?.id).toMatch(/^orvanta_global_settings_\d{13}_[\da-z]{6}$/);
  expect((await mine.where('currency', '==', 'USD').get()).empty).toBe(true);
});

test('a followed list is loaded once, and then only what has changed in it', async () => {
  const collection = await openChief();
  const source = `test ${Math.random()}`;
  const { id } = await collection.add({ currency: 'NGN', source });
  const fetched = jest.spyOn(globalThis, 'fetch');
  const store = createStore<{ currencies: unknown[] }>(() => ({ currencies: [] }));
  const following = collection.where('source', '==', source).onSnapshot(
    ({ docs }) => store.setState({ currencies: docs.map((found) => found.data().currency) }),
    (error) => expect(error).toBeUndefined(),
  );
  ends.push(following);
  // Order counts: `load` puts kept rows first and appends fetched ones, so GHS follows NGN.
  const untilThere = (...currencies: string[]) =>
    until({ store }, (now) => now.currencies.join() === currencies.join());
  await untilThere('NGN');
  await collection.add({ currency: 'GHS', source });
  await untilThere('NGN', 'GHS');
  // The row no longer meets the condition: asked for by its id, it isn't found, and so drops out.
  await collection.doc(id).set({ source: 'another' }, { merge: true });
  await untilThere('GHS');
  const loads = fetched.mock.calls
    .map(([url]) => String(url))
    .filter((url) => /source=eq/.test(url));
  // Loads after a change name the changed ids; only the first may ask for the whole list.
  expect(loads.filter((url) => !/[?&]id=in/.test(url))).toHaveLength(1);
});

test('somebody who may only read follows a document, and learns that a write was refused', async () => {
  const chief = await openChief();
  const reader = await openCollection(await signUpPerson('Reader'));
  const id = `doc-${Math.random()}`;
  const store = createStore<{ found?: DocumentSnapshot }>(() => ({}));
  const onError = jest.fn();
  ends.push(reader.doc(id).onSnapshot((found) => store.setState({ found }), onError));
  const { found } = await until({ store }, (now) => now.found !== undefined);
  expect(found).toMatchObject({ id, exists: false });
  expect(found?.data()).toEqual({});

  const write = { merge: true } as const;
  // No such row exists yet, so `set` tries to insert, and the refusal carries the database's own
  // code.
  await expect(reader.doc(id).set({ currency: 'USD' }, write)).rejects.toMatchObject({
    code: '42501',
  });
  await chief.doc(id).set({ currency: 'GHS' }, write);
  await until({ store }, (now) => now.found?.data().currency === 'GHS');
  // Now the row exists, but the update changes none, which the database doesn't report as an
  // error. `set` throws by itself.
  await expect(reader.doc(id).set({ currency: 'USD' }, write)).rejects.toThrow('may not change');
  expect(onError).not.toHaveBeenCalled();
});
