/*
 * Checks which kind of error callers of the client get when a line goes dead or a web page arrives
 * instead of JSON. `fetch` is replaced throughout, so the client's own wrapper around it is what
 * is tested.
 */
import { supabase } from './client';
import { isServerFault, isTransientNetworkError } from './requestErrors';

test.each([
  ['that has died', () => new Promise<Response>(() => {})],
  ['that stops within the answer', async () => new Response(new ReadableStream())],
])('a request on a connection %s ends, and may be tried again', async (_, answer) => {
  jest.useFakeTimers();
  jest.spyOn(globalThis, 'fetch').mockImplementation(answer);
  // The query is only sent once `then` is called.
  const asking = supabase.from('ov_messages').select().then();
  // Covers the 30 seconds until an answer begins and the 30 more for its text.
  await jest.advanceTimersByTimeAsync(60_000);
  const { error } = await asking;
  expect(isTransientNetworkError(error)).toBe(true);
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test("a network's own page counts as no connection, and an error page as the server's fault", async () => {
  const answer = jest.spyOn(globalThis, 'fetch');
  const ask = async (status: number) => {
    const headers = { 'content-type': 'text/html; charset=utf-8' };
    answer.mockResolvedValueOnce(new Response('<html>Sign in</html>', { status, headers }));
    const { error } = await supabase.from('ov_messages').insert({});
    return [isTransientNetworkError(error), isServerFault(error)];
  };
  // `expect.anything()` takes true or false alike, so only the first value is checked here.
  expect(await ask(200)).toEqual([true, expect.anything()]);
  expect(await ask(500)).toEqual([false, true]);
  jest.restoreAllMocks();
});
