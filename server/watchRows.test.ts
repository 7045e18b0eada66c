/*
 * Drives `watchRows` through a fake realtime client: each call of `supabase.channel` records a
 * `server` object, whose `tell` and `change` play the server's statuses and row changes. A fake
 * clock steps through the pauses, to show when a channel is kept, when a new one replaces it and
 * when `onGap` runs.
 */
import { supabase } from './client';
import { watchRows } from './watchRows';

type Status = 'SUBSCRIBED' | 'CHANNEL_ERROR' | 'CLOSED';

/** The server's side of each channel. */
const channels: { tell: (status: Status) => void; change: (change: object) => void }[] = [];

// `on` and `subscribe` put the caller's callbacks into the recorded object and return the channel
// for chaining. A second `on` would replace the first, so this fits a single table.
jest.spyOn(supabase, 'channel').mockImplementation(() => {
  const server = { tell: () => {}, change: () => {} };
  const channel = {
    on: (_type: string, _rows: object, change: () => void) =>
      Object.assign(server, { change }) && channel,
    subscribe: (tell: () => void) => Object.assign(server, { tell }) && channel,
  };
  channels.push(server);
  return channel as never;
});
const remove = jest.spyOn(supabase, 'removeChannel').mockResolvedValue('ok');

test('rows are followed through errors and closed channels, and each gap is told', async () => {
  jest.useFakeTimers();
  const onChange = jest.fn();
  const onGap = jest.fn();
  const stop = watchRows({ name: 'test', tables: { ov_messages: '' }, onChange, onGap });
  const latest = () => channels.at(-1);

  latest()?.tell('SUBSCRIBED');
  expect(onGap).toHaveBeenCalledTimes(1);
  latest()?.tell('CHANNEL_ERROR');
  await jest.advanceTimersByTimeAsync(750);
  expect(onGap).toHaveBeenCalledTimes(2);
  expect(channels).toHaveLength(1);

  // The pauses grow if the server closes each channel at once.
  for (const pause of [750, 1500, 3000]) {
    const { length } = channels;
    latest()?.tell('CLOSED');
    await jest.advanceTimersByTimeAsync(pause - 1);
    expect(channels).toHaveLength(length);
    await jest.advanceTimersByTimeAsync(1);
    expect(channels).toHaveLength(length + 1);
  }
  latest()?.tell('SUBSCRIBED');
  latest()?.change({ eventType: 'INSERT', new: { id: 1 } });
  expect(onGap).toHaveBeenCalledTimes(3);
  expect(onChange).toHaveBeenCalledWith('INSERT', { id: 1 }, 'ov_messages');

  stop();
  latest()?.tell('CLOSED');
  await jest.runAllTimersAsync();
  // One channel from the start and one for each of three closures make 4; the closure after `stop`
  // adds none.
  expect(channels).toHaveLength(4);
  expect(remove).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
