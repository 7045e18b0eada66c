import { financialAudits, verificationAudits } from './audit/auditLog';
import type { ConsoleWork } from './consolePage';
import {
  cases,
  exportRequests,
  governanceAudits,
  investigations,
  notices,
  workflows,
} from './governance/governanceLists';
import { pendingLogins } from './logins/loginRequests';

/** What keeps the console up to date for staff. */
export const consoleWork: readonly ConsoleWork[] = [
  workflows.work,
  cases.work,
  investigations.work,
  exportRequests.work,
  notices.work,
  governanceAudits.work,
  pendingLogins.work,
  financialAudits.work,
  verificationAudits.work,
];
