import { liveList, wholeTable } from '../liveList';

export const workflows = liveList(
  wholeTable('commander_approval_workflows'),
  'Could not load commander workflow queue',
);

export const cases = liveList(wholeTable('commander_cases'), 'Could not load commander cases');

export const investigations = liveList(
  wholeTable('commander_investigations'),
  'Could not load commander investigations',
);

export const exportRequests = liveList(
  wholeTable('commander_export_requests'),
  'Could not load commander export requests',
);

export const notices = liveList(
  wholeTable('governance_notifications'),
  'Could not load governance notifications',
);

/** What staff have done in the web console. */
export const governanceAudits = liveList(
  wholeTable('commander_audit_logs'),
  'Could not load Durvane audit logs',
);
