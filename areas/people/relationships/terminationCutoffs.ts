import { fieldsOf } from '@/base/fields';
import { serverNow } from '@/server/clock';
import { type LocalTerminationCutoff, terminationCutoffKey } from '../storedKeys';

/** Kept in memory, as every message that is sent or received asks for one several times. */
const known = new Map<string, Promise<number>>();

/** Changes an entry. Who asks from now on waits for that. */
function change(owner: string, peer: string, cutoff: LocalTerminationCutoff | null): Promise<void> {
  const entry = terminationCutoffKey.of(owner, peer);
  const changing = cutoff ? entry.set(cutoff) : entry.remove();
  known.delete(nameOf(owner, peer));
  return changing;
}

const nameOf = (owner: string, peer: string) => `${owner}:${peer}`;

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
  await change(owner, peer, cutoff);
  return terminatedAt;
}

/** 0 without a cutoff. Never fails. */
export async function getLocalTerminationCutoff(owner: string, peer: string): Promise<number> {
  return owner && peer ? readCutoff(owner, peer) : 0;
}

export async function clearLocalTerminationCutoff(owner: string, peer: string): Promise<void> {
  if (owner && peer) await change(owner, peer, null);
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

function readCutoff(owner: string, peer: string): Promise<number> {
  const name = nameOf(owner, peer);
  const cutoff = known.get(name) ?? readStored(owner, peer);
  known.set(name, cutoff);
  return cutoff;
}

async function readStored(owner: string, peer: string): Promise<number> {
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
