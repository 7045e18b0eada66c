import { storedJson } from '@/base/storage/storedKey';

/** The server's snapshot of a person's groups. */
export const groupRecoveryKey = storedJson<object>('orvanta:group:recovery:v1:', 'account');
