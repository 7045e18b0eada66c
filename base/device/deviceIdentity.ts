/*
 * Keeps one id for this installation and gathers what the platform tells about the device. The id
 * is read from storage, or drawn and stored at first use, and the context waits for it before it
 * asks for the platform's own id.
 */
import { application } from '@/platform/app/application';
import { randomBytes } from '@/platform/security/random';
import { singleFlight } from '../async';
import { toHex } from '../bytes/hex';
import { ORVANTA_DEVICE_ID_KEY } from '../storedKeys';

/** What the server knows of this installation. */
export interface DeviceContext {
  platform: 'android';
  deviceClass: 'tablet' | 'phone';
  deviceId: string;
  /**
   * Null if reading it fails or gives only blanks.
   */
  platformInstallationId: string | null;
  deviceName: string | null;
  manufacturer: string | null;
  model: string | null;
  osVersion: string | null;
  appVersion: string | null;
  appBuild: string | null;
}

/** This installation's id on the server. Simultaneous callers get the same one. */
export const ensureOrvantaDeviceId = singleFlight(async () => {
  // An id of nothing but blanks is replaced like a missing one.
  const stored = (await ORVANTA_DEVICE_ID_KEY.get())?.trim();
  if (stored) return stored;
  // 16 bytes give 32 hexadecimal digits. The id is returned only after it was stored, so a write
  // that rejects reaches the caller instead of an id that the next start wouldn't know.
  const created = toHex(randomBytes(16));
  await ORVANTA_DEVICE_ID_KEY.set(created);
  return created;
});

export const getOrvantaDeviceClass = () => (application.isTablet ? 'tablet' : 'phone');

export async function getOrvantaDeviceContext(): Promise<DeviceContext> {
  const deviceId = await ensureOrvantaDeviceId();
  // Only this failure is tolerated: without a device id the whole context rejects.
  const installationId = await application.readInstallationId().catch(() => null);
  return {
    platform: 'android',
    deviceClass: getOrvantaDeviceClass(),
    deviceId,
    platformInstallationId: installationId?.trim() || null,
    deviceName: application.deviceName || null,
    manufacturer: application.manufacturer || null,
    model: application.modelName || application.modelId || null,
    osVersion: application.osVersion || null,
    appVersion: application.version || null,
    appBuild: application.build || null,
  };
}
