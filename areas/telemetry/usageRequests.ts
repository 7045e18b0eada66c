/*
 * Sends the requests of a usage session: open, heartbeat, area and close. Opening returns the id
 * that the others need, and the caller keeps it. Opening and each heartbeat also describe the
 * network, read afresh because it may change during a session. Failed requests reject, so the
 * caller has to handle them.
 */
import type { RequestOf } from '@/contract/api';
import { closeUsage, continueUsage, openUsage, recordArea } from '@/contract/telemetry';
import { connection } from '@/platform/network/connection';
import { ask } from '@/server/ask';
import { sessionToken } from '@/server/sessionToken';
import type { UsageArea } from './usageArea';

/** Unknown values are sent as null. */
const orNull = <Value>(answer: Promise<Value>) =>
  answer.then((value) => value || null).catch(() => null);

export async function collectUsageNetwork(): Promise<RequestOf<typeof openUsage>> {
  // A reading that fails or is empty counts as unknown, so the network description can't stop a
  // request.
  const connectionType = (await orNull(connection.readType())) ?? 'unknown';
  const isCellular = connectionType === 'cellular';
  // Other connections aren't asked for a generation. 'CELLULAR_4G' is sent as '4G'.
  const generation = isCellular ? await orNull(connection.readGeneration()) : null;
  return {
    connectionType,
    carrier: isCellular ? await orNull(connection.readCarrier()) : null,
    networkType: generation && generation.replace('CELLULAR_', '').replace('_', 'G'),
    isp: null,
    locationSource: 'network',
  };
}

// Nothing is sent while signed out.

export async function openUsageSession(): Promise<string | null> {
  // Checked first, so that the network isn't even read while signed out.
  if (!sessionToken()) return null;
  const { usageSession } = await ask(openUsage, await collectUsageNetwork());
  // A reply without an id gives null, the same as being signed out.
  return usageSession?.id || null;
}

export async function heartbeatUsageSession(usageSessionId: string): Promise<void> {
  if (!sessionToken()) return;
  await ask(continueUsage, { usageSessionId, ...(await collectUsageNetwork()) });
}

export async function recordUsageArea(usageSessionId: string, area: UsageArea): Promise<void> {
  if (sessionToken()) await ask(recordArea, { usageSessionId, area });
}

export async function closeUsageSession(usageSessionId: string, reason: string): Promise<void> {
  if (sessionToken()) await ask(closeUsage, { usageSessionId, reason });
}
