/*
 * Builds the text that stands beside a call in the history: its time, then its duration, without a
 * separator if either is empty. Whether a call was today is judged by the server's clock.
 */
import { dayOf, formatShortDay, formatTime } from '@/base/dates';
import type { CallRecord } from '@/contract/calls';
import { serverNow } from '@/server/clock';
import { durationOf } from '../../recent/callGroups';

/** "14:05" today, "5 Jan 14:05" before. */
const fmtDate = (time: number): string =>
  dayOf(time) === dayOf(serverNow())
    ? formatTime(time)
    : `${formatShortDay(time)} ${formatTime(time)}`;

export const timeAndDuration = (call: CallRecord): string =>
  [call.createdAt ? fmtDate(call.createdAt) : '', durationOf([call])].filter(Boolean).join(' · ');
