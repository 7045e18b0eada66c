import type { CallRecord } from '@/contract/calls';
import { durationOf } from '../../recent/callGroups';

const timeOfDay = { hour: '2-digit', minute: '2-digit' } as const;

/** "14:05" today, "Jan 5 14:05" before, in the phone's own way. */
function fmtDate(time: number): string {
  const date = new Date(time);
  const clock = date.toLocaleTimeString(undefined, timeOfDay);
  if (date.toDateString() === new Date().toDateString()) return clock;
  return `${date.toLocaleDateString(undefined, { month: 'short', day: 'numeric' })} ${clock}`;
}

export const timeAndDuration = (call: CallRecord): string =>
  [call.createdAt ? fmtDate(call.createdAt) : '', durationOf([call])].filter(Boolean).join(' · ');
