import { fieldsOf } from '@/base/fields';
import { serverNow } from '@/server/clock';
import { type LocalTerminationCutoff, terminationCutoffKey } from '../storedKeys';

/** Returns the stored time. */
export async function markLocalRelationshipTerminated(
  owner: string,
  peer: string,
  relationshipId = '',
  time: unknown = serverNow(),
): Promise<number> {
  if (!owner || !peer) return 0;
  const terminatedAt = Number(time) || serverNow();
  const cutoff: LocalTerminationCutoff = { relationshipId: relationshipId || null, terminatedAt };
  await terminationCutoffKey.of(owner, peer).set(cutoff);
  return terminatedAt;
}

/** 0 without a cutoff. Never fails. */
export async function getLocalTerminationCutoff(owner: string, peer: string): Promise<number> {
  return owner && peer ? readCutoff(owner, peer) : 0;
}

export async function clearLocalTerminationCutoff(owner: string, peer: string): Promise<void> {
  if (owner && peer) await terminationCutoffKey.of(owner, peer).remove();
}

/** All cutoffs of an owner, by peer. Never fails. */
export async function getLocalTerminationCutoffs(owner: string): Promise<Map<string, number>> {
  if (!owner) return new Map();
  const peers = await terminationCutoffKey.idsAfter(owner).catch(() => []);
  const entries = await Promise.all(
    peers.map(async (peer) => [peer.trim(), await readCutoff(owner, peer)] as const),
  );
  return new Map(entries.filter(([peer, time]) => peer && time));
}

async function readCutoff(owner: string, peer: string): Promise<number> {
  try {
    const { terminatedAt } = fieldsOf(await terminationCutoffKey.of(owner, peer).get());
    return Math.max(0, Number(terminatedAt) || 0);
  } catch {
    // An unreadable cutoff hides nothing.
    return 0;
  }
}

const timeFields = [
  'ts',
  'sent_at',
  'sentAt',
  'started_at',
  'startedAt',
  'created_at',
  'createdAt',
];

/** Larger numbers are milliseconds, smaller ones seconds. */
const minMilliseconds = 100_000_000_000;

/** The row's time in milliseconds, from its first time field; 0 without one. */
export function rowTimeMs(row: unknown): number {
  const fields = fieldsOf(row);
  const time = timeFields.map((name) => fields[name]).find((value) => value != null);
  if (typeof time !== 'number' && typeof time !== 'string') return 0;
  const number = Number(time);
  if (Number.isFinite(number) && number > 0) {
    return number > minMilliseconds ? number : number * 1000;
  }
  return (typeof time === 'string' && Date.parse(time)) || 0;
}
