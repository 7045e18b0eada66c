import { storedJson, storedText } from '@/base/storage/storedKey';
import type { ResumableFlow } from './resumableFlow';

export const lastRouteKey = storedText('orvanta:lastRoute', 'session');
/** One for each flow of several steps. */
export const flowKey = storedJson<ResumableFlow>('@Orvanta:SRE:', 'session');
export const cardResumeKey = storedText('bcg:resume:', 'account');
