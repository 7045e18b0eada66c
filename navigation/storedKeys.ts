import { storedJson, storedText } from '@/base/storage/storedKey';

/** Where a person was in a flow of several steps, so that a restart doesn't begin it anew. */
export interface ResumableFlow {
  module: string;
  phase: string;
  updatedAt: number;
  data: unknown;
}

export const lastRouteKey = storedText('orvanta:lastRoute', 'session');
/** One for each flow of several steps. */
export const flowKey = storedJson<ResumableFlow>('@Orvanta:SRE:', 'session');
export const cardResumeKey = storedText('bcg:resume:', 'account');

// For the tailoring workspace: the screen to open, and the job request or the shop to show there.
export const workspaceTargetKey = storedText('BROVIK_PENDING_NOTIFICATION_TARGET', 'session');
export const workspaceRecordKey = storedText('BROVIK_PENDING_NOTIFICATION_RECORD_ID', 'session');
export const workspaceRequestKey = storedText('BROVIK_PENDING_NOTIFICATION_REQUEST_ID', 'session');
export const workspaceShopKey = storedText('BROVIK_PENDING_FIND_TAILOR_SHOP_ID', 'session');
/** For Kelbo: the push that was tapped, as JSON. */
export const kelboNoticeKey = storedText('KELBO_PENDING_NOTIFICATION', 'session');
/** What the workspace shows when it is next opened: the invoice that was paid in the wallet, as JSON. */
export const workspaceReturnKey = storedText('pendingBrovikManagerReturnContext', 'session');
