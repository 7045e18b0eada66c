import { storedFolder, storedJson } from '@/base/storage/storedKey';
import type { LogoRecord } from './branding';

export const logoKey = storedJson<LogoRecord>('orvanta:branding:dashboard:v4', 'phone');
export const logoFolder = storedFolder('Orvanta/branding', 'phone');
