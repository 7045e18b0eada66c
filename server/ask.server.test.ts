/*
 * Exercises `ask` as a newly signed-up person, from building the request to decoding the reply.
 * The echo and upload paths give back what they received, so comparing both ends shows whether
 * anything was lost or changed its type on the way.
 */
import { download, echoes, uploads } from '@/backend/testing/conformance/conformance';
import { createPhone } from '@/backend/testing/phone';
import { signUpPerson } from '@/backend/testing/server';
import type { AnyPath } from '@/contract/api';

const openPhone = async () =>
  createPhone(await signUpPerson('Ann'), () => require('./ask') as typeof import('./ask'));

// The slash, space, "&" and "=" would break an address if they weren't encoded. The texts "5" and
// "true" must not come back as a number or a boolean.
test.each(echoes)('what is asked by $method arrives whole', async (echo) => {
  const { ask } = await openPhone();
  const request = { id: 'a/b c', text: '1 & 2 = 3', size: 2, isTrue: false };
  expect(await ask(echo, request)).toEqual(request);
  expect(await ask(echo, { id: '5', text: 'true' })).toEqual({ id: '5', text: 'true' });
});

test('files go both ways', async () => {
  const { ask } = await openPhone();
  const request = { id: 'a/b', text: '7', size: 7 };
  const type = 'text/csv';
  const copy = { ...request, type, content: 'a,b' };
  const [form, body] = uploads as [(typeof uploads)[0], (typeof uploads)[0]];
  const stored = { uri: 'data:,a,b', name: 'a.csv', type };
  // A file with a `uri` goes out as a form with the fields beside it; one with `bytes` is the
  // whole body.
  expect(await ask(form, request, { file: stored })).toEqual(copy);
  const bytes = new TextEncoder().encode('a,b');
  expect(await ask(body, request, { file: { bytes, type } })).toEqual(copy);
  expect(await ask(download, { text: 'a,b' })).toEqual({ bytes, type: 'text/plain' });
});

test('what does not fit is refused by the server, and not believed by the phone', async () => {
  const { ask } = await openPhone();
  // The wider type lets requests through that the compiler would otherwise refuse.
  const [echo, put] = echoes as unknown as [AnyPath, AnyPath];
  await expect(ask(put, { id: 'a', text: 1 })).rejects.toMatchObject({ code: 'bad_request' });
  const long = { id: 'a', text: 'x'.repeat(1000) };
  await expect(ask(put, long)).rejects.toMatchObject({ status: 413, code: 'too_large' });
  // Keeps the echo's decoder but asks another path, so the answer arrives and then fails to
  // decode.
  const elsewhere = { ...echo, path: '/push/relationship-events' };
  await expect(ask(elsewhere)).rejects.toThrow('could not be read');
  // A token in the options takes the place of the signed-in person's.
  const stranger = ask(echo, { id: 'a', text: '' }, { token: 'x' });
  await expect(stranger).rejects.toMatchObject({ status: 401 });
});

test('without a connection, people read so', async () => {
  const { ask } = await openPhone();
  jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  await expect(ask(echoes[0] as unknown as AnyPath)).rejects.toThrow('Check your connection');
});
