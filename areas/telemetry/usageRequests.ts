import { type Fields, fieldsOf } from '@/base/fields';
import { connection } from '@/platform/network/connection';
import { askApi } from '@/server/askApi';
import { sessionToken } from '@/server/headers';
import type { UsageArea } from './usageArea';

/** The phone's connection. */
interface UsageNetwork {
  connectionType: string;
  carrier: string | null;
  networkType: string | null;
  isp: null;
  locationSource: 'network';
}

/** Unknown values are sent as null. */
const orNull = <Value>(answer: Promise<Value>) =>
  answer.then((value) => value || null).catch(() => null);

export async function collectUsageNetwork(): Promise<UsageNetwork> {
  const connectionType = (await orNull(connection.readType())) ?? 'unknown';
  const isCellular = connectionType === 'cellular';
  const generation = isCellular ? await orNull(connection.readGeneration()) : null;
  return {
    connectionType,
    carrier: isCellular ? await orNull(connection.readCarrier()) : null,
    networkType: generation && generation.replace('CELLULAR_', '').replace('_', 'G'),
    isp: null,
    locationSource: 'network',
  };
}

/** Sends nothing and returns null while signed out. */
async function post(path: string, body: object): Promise<Fields | null> {
  const token = sessionToken();
  if (!token) return null;
  const { isOk, status, fields } = await askApi(path, { body, token });
  if (!isOk || !fields) throw new Error(`Usage telemetry ${path} failed (${status})`);
  return fields;
}

export async function openUsageSession(): Promise<string | null> {
  const reply = await post('/usage/open', await collectUsageNetwork());
  const { id } = fieldsOf(reply?.usageSession);
  return typeof id === 'string' && id ? id : null;
}

export const heartbeatUsageSession = async (usageSessionId: string) =>
  post('/usage/heartbeat', { usageSessionId, ...(await collectUsageNetwork()) });

export const recordUsageArea = (usageSessionId: string, area: UsageArea) =>
  post('/usage/area', { usageSessionId, area });

export const closeUsageSession = (usageSessionId: string, reason: string) =>
  post('/usage/close', { usageSessionId, reason });
