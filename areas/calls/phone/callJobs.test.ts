/*
 * Runs the jobs on one of two simulated phones and records what they ask of the native call
 * service. The service must start while the other phone is still being called, and must not stop
 * before the call ends.
 */
import { callService } from '@/platform/calls/callService';
import { openPhones } from '../engine/testing/phones';
import { lastAsLongAsCall, runCallJobs } from './callJobs';

jest.mock('@/server/client', () => ({ supabase: { rpc: async () => ({ error: null }) } }));

test('Android keeps the app running from the first moment of a call until its end', async () => {
  const asked: string[] = [];
  Object.assign(callService!, {
    start: async (title: string) => asked.push(title),
    stop: async () => asked.push('stop'),
  });
  const { clock, ann, bob } = openPhones();
  const stopJobs = runCallJobs(ann.engine);
  await ann.call('bob');
  expect(asked).toEqual(['Orvanta Audio Call Active']);
  let isOver = false;
  // Not awaited, as it resolves only after the call. The flag shows when.
  void lastAsLongAsCall(ann.engine).then(() => {
    isOver = true;
  });

  await bob.answer();
  await clock.pass(0);
  expect([ann.state(), isOver, asked.includes('stop')]).toEqual(['connected', false, false]);
  await ann.end();
  await clock.pass(2000);
  // Counts only the stops, as the notice may be shown more than once.
  expect([isOver, asked.filter((one) => one === 'stop')]).toEqual([true, ['stop']]);
  // Without a call, the task has nothing to wait for.
  await lastAsLongAsCall(ann.engine);
  stopJobs();
});
