import { storedJson, storedText } from '@/base/storage/storedKey';
import type { ModuleRegistryRecord } from './moduleRecord';

export const moduleRegistryKey = storedJson<Record<string, ModuleRegistryRecord>>(
  'orvanta:modules:registry:v1',
  'phone',
);
/** What covered the Services screen when the app was closed. */
export const lastServiceKey = storedText('orvanta:lastServiceModule', 'session');
