import { storedJson } from '@/base/storage/storedKey';

/** The groups of a person, as the services know them. */
export const groupRecoveryKey = storedJson<object>('orvanta:group:recovery:v1:', 'account');
