import { storedText } from '@/base/storage/storedKey';

// Where the tailoring workspace begins after a notification was opened.
export const workspaceTargetKey = storedText('BROVIK_PENDING_NOTIFICATION_TARGET', 'session');
export const workspaceRequestKey = storedText('BROVIK_PENDING_NOTIFICATION_REQUEST_ID', 'session');
