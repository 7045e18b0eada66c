import type { ComponentType } from 'react';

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

/** The console from top to bottom. */
export const blocks: readonly ComponentType[] = [
  CommanderSecurity,
  Dashboard,
  QuickActions,
  CatalogPolicyEditor,
  UserSearch,
  UserDetail,
  StaffStatus,
  VerificationMetrics,
  VerificationQueue,
  VerificationReview,
  VerificationAuditTrail,
  WithdrawalQueue,
  WithdrawalReview,
  SettlementHistory,
  FinancialAuditTrail,
  LoginApprovals,
  PermissionVisibility,
  PromotionConsole,
  SecuritySnapshot,
  GovernanceSnapshot,
  FinancialSnapshot,
  GovernanceMetrics,
  AuditLogViewer,
  NoticeQueue,
  ExportQueue,
  InvestigationQueue,
  CaseQueue,
  WorkflowQueue,
  SecurityCenter,
  LoginRequests,
  LoginProtection,
];
