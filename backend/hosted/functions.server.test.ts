/*
 * Calls functions by name through a hosted client.
 */
import { createHostedClient } from '../testing/server';

test('functions answer by name, and unknown ones are refused', async () => {
  const { functions } = createHostedClient();
  const greeting = await functions.invoke('greet', { body: { name: 'Ann' } });
  expect(greeting.data).toEqual({ greeting: 'Hello Ann' });
  // The client hands back the refusal as `error` instead of throwing it.
  expect((await functions.invoke('nothing')).error.name).toBe('FunctionsHttpError');
});
