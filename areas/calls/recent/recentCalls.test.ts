/*
 * Writes calls through the history functions, then looks at the raw stored list, the loaded calls
 * or the exported rows. Each test has its own owner, so their lists don't mix.
 */
import { denormalizeCall } from '../records/callRecord';
import { recentCallsKey } from '../storedKeys';
import {
  exportLocalCallHistory,
  loadLocalCallHistory,
  restoreLocalCallHistory,
  upsertLocalCallHistory,
} from './recentCalls';

test('recent calls are stored under the names and with the times that others rely on', async () => {
  const call = denormalizeCall({
    call_id: 'c1',
    from_uid: 'ann',
    to_uid: 'ben',
    call_type: 'video',
    status: 'ended',
    termination_reason: 'completed',
    created_at: '2026-04-15T09:00:00.000Z',
    connected_at: '2026-04-15T09:00:05.000Z',
    ended_at: '2026-04-15T09:01:20.000Z',
    group_id: 'g1',
  });
  const missed = { ...call, callId: 'c2', terminationReason: 'no_answer', connectedAt: null };
  await upsertLocalCallHistory('ben', [call, { ...missed, createdAt: 1000 }]);
  // From 09:00:05 to 09:01:20 are 75 seconds. The second call was created one second after 1970
  // began, so it sorts last, and its reason `no_answer` turns the status "ended" into "missed".
  expect(await recentCallsKey.of('ben').get()).toMatchObject([
    {
      call_id: 'c1',
      direction: 'incoming',
      peer_uid: 'ann',
      type: 'video',
      duration_seconds: 75,
      started_at: '2026-04-15T09:00:00.000Z',
      endedAt: '2026-04-15T09:01:20.000Z',
    },
    { call_id: 'c2', status: 'missed', missed: true, duration: 0 },
  ]);
  expect((await loadLocalCallHistory('ben'))[0]).toEqual(call);
});

test('what other versions have noted of a call stays with it', async () => {
  const row = {
    call_id: 'c3',
    from_uid: 'ann',
    to_uid: 'cleo',
    started_at: '2026-04-15T09:00:00Z',
  };
  const ended = { ended_at: '2026-04-15T09:02:00Z', duration_seconds: 90 };
  await restoreLocalCallHistory('cleo', [{ ...row, ...ended, network: '4G' }]);
  const [call] = await loadLocalCallHistory('cleo');
  // The loaded call has no `network`. The field survives because rows with the same `call_id` are
  // merged, the new one over the stored one.
  await upsertLocalCallHistory('cleo', call ? [{ ...call, toName: 'Cleo' }] : []);
  expect(await exportLocalCallHistory('cleo')).toMatchObject([
    { network: '4G', status: 'ended', duration: 90, to_name: 'Cleo', source: 'local' },
  ]);
});
