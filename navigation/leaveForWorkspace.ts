import { inbox, keptInbox } from './inbox';

interface WorkspaceRecord {
  /** What to open, as the workspace calls it. Without one, it opens on its first page. */
  target: string;
  requestId?: string;
  recordId?: string;
  /** Said where the workspace can't open yet. */
  news: string;
}

/** Has the tailoring workspace open a record, in place of whatever was left for it before. */
export async function leaveForWorkspace(record: WorkspaceRecord): Promise<void> {
  const { target, requestId = '', recordId = '', news } = record;
  // If they fail, the workspace opens on its first page.
  await Promise.allSettled([
    keptInbox.leave('BROVIK_PENDING_NOTIFICATION_TARGET', target),
    keptInbox.leave('BROVIK_PENDING_NOTIFICATION_REQUEST_ID', requestId),
    keptInbox.leave('BROVIK_PENDING_NOTIFICATION_RECORD_ID', recordId),
  ]);
  inbox.leave({ pendingOpenModule: { id: 'brovik-manager', news } });
}
