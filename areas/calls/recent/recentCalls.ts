import { getLocalTerminationCutoffs } from '@/areas/people/relationships/terminationCutoffs';
import { ensureOrvantaDeviceId } from '@/base/device/deviceIdentity';
import { type Fields, fieldsOf, timeOf } from '@/base/fields';
import type { CallRecord } from '@/contract/calls';
import { peerOf } from '../records/callRecord';
import { acknowledgeEndedCall, listEndedCalls } from '../records/callsRepository';
import { recentCallsKey } from '../storedKeys';
import { type LocalCallRow, localCallRow, readLocalCall, serverSource } from './localCallRow';

const maxCalls = 500;

/** Of several rows for the same call, the fields of the last one count. */
function mergeRows(rows: readonly LocalCallRow[]): LocalCallRow[] {
  const byId = new Map<unknown, LocalCallRow>();
  for (const row of rows) {
    const id = row.call_id || [row.from_uid, row.to_uid, row.started_at].join('_');
    byId.set(id, { ...byId.get(id), ...row });
  }
  const newestFirst = [...byId.values()].sort(
    (one, other) => (timeOf(other.started_at) || 0) - (timeOf(one.started_at) || 0),
  );
  return newestFirst.slice(0, maxCalls);
}

/** Replaces a person's list on this phone. */
async function changeList(
  owner: string,
  change: (rows: Fields[]) => readonly unknown[],
): Promise<void> {
  if (!owner) return;
  await recentCallsKey.of(owner).change((stored) => {
    const rows = change(Array.isArray(stored) ? stored : []);
    return mergeRows(rows.map((row) => localCallRow(owner, fieldsOf(row))));
  });
}

/** Finds the calls that are hidden, as they are from before a relationship was terminated. */
async function hiddenCallsOf(owner: string): Promise<(call: CallRecord) => boolean> {
  const cutoffs = await getLocalTerminationCutoffs(owner);
  return (call) => (call.createdAt ?? 0) <= (cutoffs.get(peerOf(owner, call)) ?? -1);
}

async function loadRows(owner: string): Promise<LocalCallRow[]> {
  const rows = owner && (await recentCallsKey.of(owner).get());
  if (!Array.isArray(rows)) return [];
  const isHidden = await hiddenCallsOf(owner);
  return rows.filter((row) => !isHidden(readLocalCall(row)));
}

/** Newest first. */
export const loadLocalCallHistory = async (owner: string): Promise<CallRecord[]> =>
  (await loadRows(owner)).map(readLocalCall);

/** The same calls, in the form of exports and backups. */
export const exportLocalCallHistory = async (owner: string): Promise<LocalCallRow[]> =>
  (await loadRows(owner)).map((row) => localCallRow(owner, row));

/** Adds or updates calls. */
export const upsertLocalCallHistory = (
  owner: string,
  calls: readonly CallRecord[],
  source = 'local',
): Promise<void> =>
  changeList(owner, (stored) => [...stored, ...calls.map((call) => ({ ...call, source }))]);

/** Adds calls of a backup. Those that the phone knows stay as they are. */
export const restoreLocalCallHistory = (owner: string, calls: readonly unknown[]) =>
  changeList(owner, (stored) => [...calls, ...stored]);

export const replaceLocalCallHistory = (owner: string, calls: readonly unknown[]) =>
  changeList(owner, () => calls);

export const purgeLocalCallHistoryForPeer = (owner: string, peer: string) =>
  changeList(owner, (stored) => stored.filter((row) => peerOf(owner, readLocalCall(row)) !== peer));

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
    const isHidden = await hiddenCallsOf(owner);
    const ended = (await listEndedCalls(owner, limit)).filter((call) => !isHidden(call));
    await upsertLocalCallHistory(owner, ended, serverSource);
    // The list doesn't wait for it.
    void acknowledge(ended);
  } catch (error) {
    console.warn(
      '[CallHistory] transient call reconciliation unavailable; using local history',
      error,
    );
  }
  return loadLocalCallHistory(owner);
}
