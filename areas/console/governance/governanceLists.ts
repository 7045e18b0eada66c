import { firstText } from '@/base/fields';
import { type DocumentRow, liveList, newestFirst, wholeTable } from '../liveList';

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

function isDone(row: DocumentRow): number {
  const status = firstText(row, 'status').toLowerCase();
  return finalStatuses.some((final) => final === status) ? 1 : 0;
}

/** What is done makes room for the rest, as the console shows only the first ones. */
export const openFirst = (one: DocumentRow, next: DocumentRow) =>
  isDone(one) - isDone(next) || newestFirst(one, next);

export const workflows = liveList(
  wholeTable('commander_approval_workflows', openFirst),
  'Could not load commander workflow queue',
);

export const cases = liveList(
  wholeTable('commander_cases', openFirst),
  'Could not load commander cases',
);

export const investigations = liveList(
  wholeTable('commander_investigations', openFirst),
  'Could not load commander investigations',
);

export const exportRequests = liveList(
  wholeTable('commander_export_requests', openFirst),
  'Could not load commander export requests',
);

export const notices = liveList(
  wholeTable('governance_notifications', openFirst),
  'Could not load governance notifications',
);

/** What staff have done in the web console. */
export const governanceAudits = liveList(
  wholeTable('commander_audit_logs', newestFirst),
  'Could not load Durvane audit logs',
);
