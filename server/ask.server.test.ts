import { echoes } from '@/backend/testing/conformance/conformance';
import { createPhone } from '@/backend/testing/phone';
import { signUpPerson } from '@/backend/testing/server';

test.each(echoes)('what is asked by $method arrives whole', async (echo) => {
  const ann = await signUpPerson('Ann');
  const { ask } = await createPhone(ann, () => require('./ask') as typeof import('./ask'));
  const request = { id: 'a/b c', text: '1 & 2 = 3' };
  expect(await ask(echo, request)).toMatchObject(request);
});
