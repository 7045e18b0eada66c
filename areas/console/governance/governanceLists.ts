/*
 * Provides the governance lists of the console: five queues of work and one merged audit log. Each
 * queue follows a whole table, oldest first, and tells `liveList` which rows are still open. The
 * audit log joins two tables into one list, newest first, for the roles in `deskReaders.auditLog`.
 */
import { firstText } from '@/base/fields';
import { deskReaders } from '@/contract/staffRoles';
import {
  type DocumentRow,
  type Listen,
  liveList,
  newestFirst,
  oldestFirst,
  wholeTable,
} from '../liveList';

/** The statuses of what needs nobody's attention any more. */
const finalStatuses = [
  'approved',
  'rejected',
  'closed',
  'resolved',
  'completed',
  'archived',
] as const;

export type FinalStatus = (typeof finalStatuses)[number];

/**
 * Ignores letter case, so 'Closed' is done. A status that isn't in the list above, such as
 * 'queued', counts as open.
 */
const isOpen = (row: DocumentRow): boolean =>
  !finalStatuses.some((final) => final === firstText(row, 'status').toLowerCase());

const queue = (table: string, failure: string) =>
  liveList(wholeTable(table, oldestFirst), failure, { isOpen });

export const workflows = queue(
  'commander_approval_workflows',
  'Could not load commander workflow queue',
);

export const cases = queue('commander_cases', 'Could not load commander cases');

export const investigations = queue(
  'commander_investigations',
  'Could not load commander investigations',
);

export const exportRequests = queue(
  'commander_export_requests',
  'Could not load commander export requests',
);

export const notices = queue('governance_notifications', 'Could not load governance notifications');

/** What staff have done in the web console, and in this one. */
const followBothLogs: Listen<DocumentRow> = (onList, onError) => {
  const tables = ['commander_audit_logs', 'admin_audit_logs'];
  // Kept by table, so new rows from one log replace only that log's earlier ones.
  const found = new Map<string, readonly DocumentRow[]>();
  const ends = tables.map((table) =>
    wholeTable(table, newestFirst)((rows) => {
      found.set(table, rows);
      // Waits until both logs have answered, so that half a history never shows as the whole. An
      // empty answer counts too. `flat` makes a new array, so sorting leaves the kept rows as they
      // are.
      if (found.size === tables.length) onList([...found.values()].flat().sort(newestFirst));
    }, onError),
  );
  // Both listeners have to end, or one would go on reporting to a list that has stopped.
  return () => {
    for (const end of ends) end();
  };
};

export const governanceAudits = liveList(followBothLogs, 'Could not load Durvane audit logs', {
  readers: deskReaders.auditLog,
});
