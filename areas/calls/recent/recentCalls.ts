import { getLocalTerminationCutoffs } from '@/areas/people/relationships/terminationCutoffs';
import { ensureOrvantaDeviceId } from '@/base/device/deviceIdentity';
import { fieldsOf, firstOf } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import type { CallRecord } from '@/contract/calls';
import { denormalizeCall, peerOf } from '../records/callRecord';
import { acknowledgeEndedCall, listEndedCalls } from '../records/callsRepository';
import { recentCallsKey } from '../storedKeys';

const maxCalls = 500;

/** Each person's calls on this phone, newest first. Backups use the same entries. */
const list = ownedList(recentCallsKey, (stored) => newestFirst(stored.map(readCall)));

/** Old versions of the app stored the duration instead of `connectedAt`. */
function readCall(stored: unknown): CallRecord {
  const call = denormalizeCall(fieldsOf(stored));
  const seconds = Number(firstOf(fieldsOf(stored), 'duration_seconds', 'duration')) || 0;
  if (call.connectedAt || !call.endedAt || seconds <= 0) return call;
  return { ...call, connectedAt: call.endedAt - seconds * 1000 };
}

/** Keeps the last of several entries for the same call. */
function newestFirst(calls: readonly CallRecord[]): CallRecord[] {
  const byId = new Map(calls.map((call) => [call.callId, call]));
  const sorted = [...byId.values()].sort((a, b) => (b.createdAt ?? 0) - (a.createdAt ?? 0));
  return sorted.slice(0, maxCalls);
}

/** Without the calls from before a relationship was terminated. */
export async function loadLocalCallHistory(owner: string): Promise<CallRecord[]> {
  const [calls, cutoffs] = await Promise.all([list.load(owner), getLocalTerminationCutoffs(owner)]);
  return calls.filter((call) => (call.createdAt ?? 0) > (cutoffs.get(peerOf(owner, call)) ?? -1));
}

/** Adds or updates calls. */
export const upsertLocalCallHistory = (owner: string, calls: readonly CallRecord[]) =>
  list.change(owner, (stored) => newestFirst([...stored, ...calls]));

/** Adds calls of a backup. Those that the phone knows stay as they are. */
export const restoreLocalCallHistory = (owner: string, calls: readonly unknown[]) =>
  list.change(owner, (stored) => newestFirst([...calls.map(readCall), ...stored]));

export const replaceLocalCallHistory = (owner: string, calls: readonly unknown[]) =>
  list.change(owner, () => newestFirst(calls.map(readCall)));

export const purgeLocalCallHistoryForPeer = (owner: string, peer: string) =>
  list.change(owner, (stored) => stored.filter((call) => peerOf(owner, call) !== peer));

/** Adds calls that ended without this phone, such as missed ones. */
export async function reconcileTerminalCallsToLocalHistory(
  owner: string,
  limit = 100,
): Promise<CallRecord[]> {
  if (!owner) return [];
  try {
    const known = new Set((await list.load(owner)).map(({ callId }) => callId));
    const ended = await listEndedCalls(owner, limit);
    await upsertLocalCallHistory(owner, ended);
    const deviceId = await ensureOrvantaDeviceId().catch(() => null);
    for (const { callId } of ended) {
      if (!known.has(callId)) await acknowledgeEndedCall(callId, deviceId);
    }
  } catch (error) {
    console.warn('[CallHistory] the server could not be asked; using the local history', error);
  }
  return loadLocalCallHistory(owner);
}
