import { financialAudits, verificationAudits } from './audit/auditLog';
import { policyWork } from './catalog/catalogPolicy';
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
import { verificationCounts, verificationQueue } from './verifications/verificationProfiles';
import { settlementHistory, withdrawalQueue } from './withdrawals/payoutRequests';

/** What keeps the console up to date for staff. */
export const consoleWork: readonly ConsoleWork[] = [
  workflows.work,
  cases.work,
  investigations.work,
  exportRequests.work,
  notices.work,
  governanceAudits.work,
  pendingLogins.work,
  withdrawalQueue.work,
  settlementHistory.work,
  financialAudits.work,
  verificationQueue.work,
  verificationCounts.work,
  verificationAudits.work,
  policyWork,
];
