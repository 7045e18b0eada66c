/*
 * Three single entries in the encrypted store, kept for the phone and not for an account.
 */
import { storedSecret } from './storage/storedKey';

export const ORVANTA_DEVICE_ID_KEY = storedSecret('orvanta.device.crypto.id.v1', 'phone');
export const privateKeyEntry = storedSecret('orvanta.device.crypto.private.v1', 'phone');
export const publicKeyEntry = storedSecret('orvanta.device.crypto.public.v1', 'phone');
