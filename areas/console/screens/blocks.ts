/*
 * Defines which blocks the console shows, in which order and for which roles. `ConsoleScreen` goes
 * through the list once: it renders a block that is open to the person, and names the subject of a
 * closed one instead. Neighbouring closed blocks share one line, so the order here also decides
 * how these lines are grouped.
 */
import type { ComponentType } from 'react';

import { type AdminRole, deskDeciders, deskReaders } from '@/contract/staffRoles';
import { FinancialAuditTrail, VerificationAuditTrail } from './audit/trails';
import { CatalogPolicyEditor } from './catalog/CatalogPolicyEditor';
import { AuditLogViewer } from './governance/AuditLogViewer';
import { GovernanceMetrics } from './governance/GovernanceMetrics';
import { GovernanceSnapshot } from './governance/GovernanceSnapshot';
import {
  CaseQueue,
  ExportQueue,
  InvestigationQueue,
  NoticeQueue,
  WorkflowQueue,
} from './governance/queues';
import { LoginApprovals } from './logins/LoginApprovals';
import { LoginProtection } from './logins/LoginProtection';
import { LoginRequests } from './logins/LoginRequests';
import { SecurityCenter } from './logins/SecurityCenter';
import { SecuritySnapshot } from './logins/SecuritySnapshot';
import { CommanderSecurity } from './overview/CommanderSecurity';
import { Dashboard } from './overview/Dashboard';
import { PermissionVisibility } from './overview/PermissionVisibility';
import { QuickActions } from './overview/QuickActions';
import { StaffStatus } from './overview/StaffStatus';
import { PromotionConsole } from './promotion/PromotionConsole';
import { UserDetail } from './users/UserDetail';
import { UserSearch } from './users/UserSearch';
import { VerificationMetrics } from './verifications/VerificationMetrics';
import { VerificationQueue } from './verifications/VerificationQueue';
import { VerificationReview } from './verifications/VerificationReview';
import { FinancialSnapshot } from './withdrawals/FinancialSnapshot';
import { SettlementHistory } from './withdrawals/SettlementHistory';
import { WithdrawalQueue } from './withdrawals/WithdrawalQueue';
import { WithdrawalReview } from './withdrawals/WithdrawalReview';

/**
 * A block takes no props, so it has to get its data by itself.
 */
export interface ConsoleBlock {
  Block: ComponentType;
  /** What it is about, and whom it is for. Without them, for all staff. */
  closed?: [subject: string, roles: readonly AdminRole[]];
}

/**
 * These blocks have no `closed`, which the screen takes as open to everybody on the staff.
 */
const forAll = (...list: ComponentType[]): ConsoleBlock[] => list.map((Block) => ({ Block }));

/**
 * All blocks of one call share the subject. If the three for verifications are closed, the screen
 * names "verifications" once, not three times.
 */
const forRoles = (
  subject: string,
  roles: readonly AdminRole[],
  ...list: ComponentType[]
): ConsoleBlock[] => list.map((Block) => ({ Block, closed: [subject, roles] }));

/**
 * The roles come from the contract instead of being listed here. `withdrawals` serves two
 * subjects: the withdrawals themselves and, further down, the finances. Somebody without these
 * roles therefore finds both named, each where its blocks would stand.
 */
const { people, verifications, verificationTrail, withdrawals, financialTrail, auditLog } =
  deskReaders;

/** The console from top to bottom. */
export const blocks: readonly ConsoleBlock[] = [
  ...forAll(CommanderSecurity, Dashboard, QuickActions, CatalogPolicyEditor),
  ...forRoles('users', people, UserSearch, UserDetail),
  ...forAll(StaffStatus),
  ...forRoles(
    'verifications',
    verifications,
    VerificationMetrics,
    VerificationQueue,
    VerificationReview,
  ),
  ...forRoles('verification audits', verificationTrail, VerificationAuditTrail),
  ...forRoles('withdrawals', withdrawals, WithdrawalQueue, WithdrawalReview, SettlementHistory),
  ...forRoles('financial audits', financialTrail, FinancialAuditTrail),
  ...forAll(LoginApprovals, PermissionVisibility),
  ...forRoles('promotions', deskDeciders.promotions, PromotionConsole),
  ...forAll(SecuritySnapshot, GovernanceSnapshot),
  ...forRoles('finances', withdrawals, FinancialSnapshot),
  ...forAll(GovernanceMetrics),
  ...forRoles('the audit log', auditLog, AuditLogViewer),
  ...forAll(NoticeQueue, ExportQueue, InvestigationQueue, CaseQueue, WorkflowQueue),
  ...forAll(SecurityCenter, LoginRequests, LoginProtection),
];
