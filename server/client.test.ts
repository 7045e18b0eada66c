import { supabase } from './client';
import { isTransientNetworkError } from './requestErrors';

test('a request on a connection that has died ends, and may be tried again', async () => {
  jest.useFakeTimers();
  jest.spyOn(globalThis, 'fetch').mockImplementation(
    (_, options) =>
      new Promise((_, reject) => {
        options?.signal?.addEventListener('abort', () => reject(options.signal?.reason));
      }),
  );
  const asking = supabase.from('ov_messages').update({}).eq('id', 'any').then();
  await jest.advanceTimersByTimeAsync(30_000);
  const { error } = await asking;
  expect(isTransientNetworkError(error)).toBe(true);
  jest.useRealTimers();
  jest.restoreAllMocks();
});
