import { keyValue } from '@/platform/storage/keyValue';

export const ORVANTA_EULA_VERSION = '1.0';
export const ORVANTA_EULA_EFFECTIVE_DATE = '25 October 2026';

/** Carries the version, so that nobody passes a new agreement with their consent to an old one. */
export const ORVANTA_EULA_STORAGE_KEY = `orvanta:eula:accepted:v${ORVANTA_EULA_VERSION}`;

const accepted = 'accepted';

export async function hasAcceptedCurrentOrvantaEula(): Promise<boolean> {
  return (await keyValue.get(ORVANTA_EULA_STORAGE_KEY)) === accepted;
}

/** Resolves when all of it is stored on this device. */
export async function recordEulaAcceptance(): Promise<void> {
  await keyValue.set(ORVANTA_EULA_STORAGE_KEY, accepted);
  await keyValue.set('orvanta:eula:last-accepted-version', ORVANTA_EULA_VERSION);
  await keyValue.set('orvanta:eula:last-accepted-at', new Date().toISOString());
}
