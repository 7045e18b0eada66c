import type { Fields } from '@/base/fields';
import { storedJson } from '@/base/storage/storedKey';

/** How the workspace looks, by person. */
export const workspacePreferencesKey = storedJson<Fields>('kelbo:workspace:v1:', 'account');
