import { storedFolder, storedJson } from '@/base/storage/storedKey';

/** The logo in the dashboard's header, as last loaded. */
export interface LogoRecord {
  version: number;
  etag: string;
  checkedAt: number;
  /** "" without an active logo. */
  url: string;
  localUri: string;
}

export const logoKey = storedJson<LogoRecord>('orvanta:branding:dashboard:v4', 'phone');
export const logoFolder = storedFolder('Orvanta/branding', 'phone');
