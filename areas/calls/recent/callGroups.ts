import { dateFormat } from '@/base/dates';
import type { CallRecord } from '@/contract/calls';
import { outcomeOf } from '../records/callOutcome';
import { peerOf, secondsOf } from '../records/callRecord';

export type CallFilter = 'all' | 'missed' | 'incoming' | 'outgoing';
export type Direction = Exclude<CallFilter, 'all'>;

export interface Period {
  key: string;
  label: string;
}

/** The calls with one person in one period. */
interface CallGroup {
  key: string;
  period: Period;
  peer: string;
  /** Newest first, never empty. */
  calls: [CallRecord, ...CallRecord[]];
}

/** A group, with the person that it shows. */
export interface CallLine extends CallGroup {
  name: string;
  avatar: string;
  phone: string;
  isFormer: boolean;
}

/**
 * Nobody has answered, also because the line was busy. The person who was called also misses a call
 * that the caller gave up.
 */
export function isMissed(owner: string, call: CallRecord): boolean {
  const outcome = outcomeOf(call);
  return (
    outcome === 'missed' ||
    call.status === 'missed' ||
    (outcome === 'cancelled' && call.callerOvUserId !== owner)
  );
}

/** Only incoming calls read "Missed". */
export function directionOf(owner: string, call: CallRecord): Direction {
  if (call.callerOvUserId === owner) return 'outgoing';
  return isMissed(owner, call) ? 'missed' : 'incoming';
}

const formatMonth = dateFormat({ month: 'long', year: 'numeric' });

export function periodOf(time: number, now: number): Period {
  const today = new Date(now);
  const [year, month, day] = [today.getFullYear(), today.getMonth(), today.getDate()];
  // By date, as days have 23 or 25 hours where clocks change.
  const monday = new Date(year, month, day - ((today.getDay() + 6) % 7));
  if (time >= new Date(year, month, day).getTime()) return { key: 'today', label: 'Today' };
  if (time >= monday.getTime()) return { key: 'week', label: 'This week' };
  if (time >= new Date(year, month).getTime()) return { key: 'month', label: 'This month' };
  const date = new Date(time);
  return {
    key: `month-${date.getFullYear()}-${date.getMonth()}`,
    label: formatMonth(date),
  };
}

/** Expects the newest call first, and keeps that order. */
export function groupCalls(
  owner: string,
  calls: readonly CallRecord[],
  filter: CallFilter,
  now: number,
): CallGroup[] {
  const groups = new Map<string, CallGroup>();
  for (const call of calls) {
    if (filter !== 'all' && directionOf(owner, call) !== filter) continue;
    const period = periodOf(call.createdAt ?? 0, now);
    const peer = peerOf(owner, call);
    const key = `${period.key} ${peer}`;
    const group = groups.get(key);
    if (group) group.calls.push(call);
    else groups.set(key, { key, period, peer, calls: [call] });
  }
  return [...groups.values()];
}

/** "2:05", also for more than an hour; "" for none. */
export const fmtDuration = (seconds: number): string =>
  seconds > 0 ? `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}` : '';

export const durationOf = (calls: readonly CallRecord[]): string =>
  fmtDuration(calls.reduce((sum, call) => sum + secondsOf(call), 0));

export const missedIn = (owner: string, calls: readonly CallRecord[]): number =>
  calls.filter((call) => isMissed(owner, call)).length;

const directionWords = { missed: 'Missed', incoming: 'Incoming', outgoing: 'Outgoing' };

/** "Missed video" or "Outgoing group audio". The host of a group has one call for each member. */
export function kindOf(owner: string, call: CallRecord): string {
  const media = call.isVideo ? 'video' : 'audio';
  return `${directionWords[directionOf(owner, call)]} ${call.groupId ? 'group ' : ''}${media}`;
}
