import { echoes } from '@/backend/testing/conformance/conformance';
import { createPhone } from '@/backend/testing/phone';
import { signUpPerson } from '@/backend/testing/server';
import type { ApiPath } from '@/contract/api';

const openPhone = async () =>
  createPhone(await signUpPerson('Ann'), () => require('./ask') as typeof import('./ask'));

test.each(echoes)('what is asked by $method arrives whole', async (echo) => {
  const { ask } = await openPhone();
  const request = { id: 'a/b c', text: '1 & 2 = 3', size: 2, isTrue: false };
  expect(await ask(echo, request)).toEqual(request);
  expect(await ask(echo, { id: '5', text: 'true' })).toEqual({ id: '5', text: 'true' });
});

test('what does not fit is refused by the server, and not believed by the phone', async () => {
  const { ask } = await openPhone();
  const [echo, put] = echoes as [ApiPath<object, object>, ApiPath<object, object>];
  await expect(ask(put, { id: 'a', text: 1 })).rejects.toMatchObject({ code: 'bad_request' });
  const long = { id: 'a', text: 'x'.repeat(1000) };
  await expect(ask(put, long)).rejects.toMatchObject({ status: 413, code: 'too_large' });
  const elsewhere = { ...echo, path: '/push/relationship-events' };
  await expect(ask(elsewhere)).rejects.toThrow('could not be read');
  await expect(ask(echo, { id: 'a', text: '' }, { token: 'x' })).rejects.toMatchObject({
    status: 401,
  });
});

test('without a connection, people read so', async () => {
  const { ask } = await openPhone();
  jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  await expect(ask(echoes[0] as ApiPath<object, object>)).rejects.toThrow('Check your connection');
});
