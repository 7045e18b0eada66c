/*
 * Remembers consent to the agreement under a key made from its version, and checks for it there.
 */
import { eulaAcceptanceKey, lastEulaTimeKey, lastEulaVersionKey } from '../storedKeys';

export const ORVANTA_EULA_VERSION = '1.0';
export const ORVANTA_EULA_EFFECTIVE_DATE = '25 October 2026';

/** Contains the version, so that a new agreement asks for consent again. */
export const ORVANTA_EULA_STORAGE_KEY = eulaAcceptanceKey.of(`v${ORVANTA_EULA_VERSION}`);

const accepted = 'accepted';

export async function hasAcceptedCurrentOrvantaEula(): Promise<boolean> {
  return (await ORVANTA_EULA_STORAGE_KEY.get()) === accepted;
}

export async function recordEulaAcceptance(): Promise<void> {
  // This entry alone decides whether consent counts, so it is written first: if a later write
  // fails, the acceptance still holds.
  await ORVANTA_EULA_STORAGE_KEY.set(accepted);
  await lastEulaVersionKey.set(ORVANTA_EULA_VERSION);
  await lastEulaTimeKey.set(new Date().toISOString());
}
