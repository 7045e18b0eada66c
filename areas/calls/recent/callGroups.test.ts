/*
 * Checks which period, group and direction calls get, against a fixed Wednesday noon, so that the
 * results don't depend on the day of the run.
 */
import { denormalizeCall } from '../records/callRecord';
import { type CallFilter, durationOf, groupCalls, missedIn, periodOf } from './callGroups';

const me = 'me';
// A Wednesday
const now = new Date(2026, 3, 15, 12).getTime();
const at = (day: number, hour = 9, month = 3) => new Date(2026, month, day, hour).getTime();

const call = (id: string, time: number, from: string, to: string, seconds = 0, reason = 'missed') =>
  denormalizeCall({
    call_id: id,
    from_uid: from,
    to_uid: to,
    status: seconds ? 'ended' : reason,
    created_at: time,
    connected_at: seconds && time,
    ended_at: time + seconds * 1000,
  });

test('weeks begin on Monday, and earlier calls belong to their month', () => {
  // Monday is the 13th here, so Sunday the 12th at 23:00 already falls out of the week. Months
  // count from 0: the 31st of March ends up in `month-2026-2`.
  const keys = [at(15, 0), at(14), at(13, 0), at(12, 23), at(1, 0), at(31, 23, 2)].map(
    (time) => periodOf(time, now).key,
  );
  expect(keys).toEqual(['today', 'week', 'week', 'month', 'month', 'month-2026-2']);
  // On the first of a month, the week before has its days in both months.
  expect(periodOf(at(30, 9, 2), at(1)).key).toBe('week');
});

test('calls are grouped by person and period, after the filter', () => {
  const calls = [
    call('missed', at(15, 11), 'ann', me, 0, 'cancelled'),
    call('talked', at(15, 10), me, 'ann', 3725),
    call('unheard', at(15, 9), me, 'bob'),
    call('heard', at(14), 'ann', me, 60),
  ];
  const idsOf = (filter: CallFilter) =>
    groupCalls(me, calls, filter, now).map((group) => group.calls.map(({ callId }) => callId));
  expect(idsOf('all')).toEqual([['missed', 'talked'], ['unheard'], ['heard']]);
  expect(idsOf('missed')).toEqual([['missed']]);
  expect(idsOf('incoming')).toEqual([['heard']]);
  expect(idsOf('outgoing')).toEqual([['talked'], ['unheard']]);
  // The first two calls add up to 0 + 3725 seconds, which is 62 minutes and 5 seconds. `missedIn`
  // also counts the unanswered outgoing call, which the filter "missed" leaves out.
  expect([durationOf(calls.slice(0, 2)), missedIn(me, calls)]).toEqual(['62:05', 2]);
});
