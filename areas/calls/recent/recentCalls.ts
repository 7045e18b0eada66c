import { getLocalTerminationCutoffs } from '@/areas/people/relationships/terminationCutoffs';
import { ensureOrvantaDeviceId } from '@/base/device/deviceIdentity';
import type { CallRecord } from '@/contract/calls';
import { peerOf } from '../records/callRecord';
import { acknowledgeEndedCall, listEndedCalls } from '../records/callsRepository';
import { recentCallsKey } from '../storedKeys';
import { type LocalCallRow, localCallRow, readLocalCall } from './localCallRow';

const maxCalls = 500;

/** Each person's calls on this phone, newest first. */
const readList = (stored: unknown): CallRecord[] =>
  newestFirst(Array.isArray(stored) ? stored.map(readLocalCall) : []);

async function changeList(
  owner: string,
  change: (calls: CallRecord[]) => CallRecord[],
): Promise<CallRecord[]> {
  if (!owner) return [];
  const rows = await recentCallsKey
    .of(owner)
    .change((stored) => change(readList(stored)).map((call) => localCallRow(owner, call)));
  return readList(rows);
}

/** Keeps the last of several entries for the same call. */
function newestFirst(calls: readonly CallRecord[]): CallRecord[] {
  const byId = new Map(calls.map((call) => [call.callId, call]));
  const sorted = [...byId.values()].sort((a, b) => (b.createdAt ?? 0) - (a.createdAt ?? 0));
  return sorted.slice(0, maxCalls);
}

async function withoutHidden(owner: string, calls: CallRecord[]): Promise<CallRecord[]> {
  const cutoffs = await getLocalTerminationCutoffs(owner);
  return calls.filter((call) => (call.createdAt ?? 0) > (cutoffs.get(peerOf(owner, call)) ?? -1));
}

/** Without the calls from before a relationship was terminated. */
export const loadLocalCallHistory = async (owner: string): Promise<CallRecord[]> =>
  owner ? withoutHidden(owner, readList(await recentCallsKey.of(owner).get())) : [];

/** The same calls, in the form of exports and backups. */
export const exportLocalCallHistory = async (owner: string): Promise<LocalCallRow[]> =>
  (await loadLocalCallHistory(owner)).map((call) => localCallRow(owner, call));

/** Adds or updates calls. */
export const upsertLocalCallHistory = (owner: string, calls: readonly CallRecord[]) =>
  changeList(owner, (stored) => newestFirst([...stored, ...calls]));

/** Adds calls of a backup. Those that the phone knows stay as they are. */
export const restoreLocalCallHistory = (owner: string, calls: readonly unknown[]) =>
  changeList(owner, (stored) => newestFirst([...calls.map(readLocalCall), ...stored]));

export const replaceLocalCallHistory = (owner: string, calls: readonly unknown[]) =>
  changeList(owner, () => newestFirst(calls.map(readLocalCall)));

export const purgeLocalCallHistoryForPeer = (owner: string, peer: string) =>
  changeList(owner, (stored) => stored.filter((call) => peerOf(owner, call) !== peer));

/** Of this run of the app. The server may delete calls that all phones have stored. */
const acknowledged = new Set<string>();

async function acknowledge(calls: CallRecord[]): Promise<void> {
  const deviceId = await ensureOrvantaDeviceId().catch(() => null);
  for (const { callId } of calls) {
    if (acknowledged.has(callId)) continue;
    try {
      await acknowledgeEndedCall(callId, deviceId);
      acknowledged.add(callId);
    } catch (error) {
      console.warn('[CallHistory] local reconciliation acknowledgement failed', callId, error);
    }
  }
}

/** Adds calls that ended without this phone, such as missed ones. */
export async function reconcileTerminalCallsToLocalHistory(
  owner: string,
  limit = 100,
): Promise<CallRecord[]> {
  if (!owner) return [];
  try {
    const ended = await withoutHidden(owner, await listEndedCalls(owner, limit));
    await upsertLocalCallHistory(owner, ended);
    // The list doesn't wait for it.
    void acknowledge(ended);
  } catch (error) {
    console.warn('[CallHistory] the server could not be asked; using the local history', error);
  }
  return loadLocalCallHistory(owner);
}
