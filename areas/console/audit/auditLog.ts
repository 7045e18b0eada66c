/*
 * Appends entries about what staff did to the `admin_audit_logs` collection, and follows two
 * selections of that collection live. A write checks the actor and the action, fills in what the
 * caller left out and stamps the time. Each trail is a listener that selects entries by
 * `targetType`, and `liveList` makes it a list for the roles that `deskReaders` names. The
 * `targetType` given on writing therefore decides in which trail an entry turns up.
 */
import type { Fields } from '@/base/fields';
import { deskReaders } from '@/contract/staffRoles';
import { sbSupabase } from '@/server/documents';
import { type DocumentRow, type Listen, liveList, newestFirst, rowsOf } from '../liveList';

/** What staff have done in the console. */
export interface AdminAuditLogEntry extends DocumentRow {
  actorUid: string;
  action: string;
  targetType: string;
  targetId: string;
  summary: string;
  metadata: Fields;
  createdAt: string;
}

export const ADMIN_AUDIT_ACTIONS = [
  'admin_login_approved',
  'admin_login_rejected',
  'payout_approved',
  'payout_rejected',
  'payout_held',
  'settlement_processed',
  'verification_approved',
  'verification_rejected',
  'verification_held',
  'business_badge_assigned',
  'super_commander_promoted',
  'user_device_revoked',
  'mobile_workflow_approved',
  'mobile_workflow_rejected',
  'mobile_case_closed',
  'mobile_investigation_resolved',
  'mobile_export_completed',
  'mobile_notification_archived',
  'mobile_audit_export_requested',
  'mobile_audit_retention_policy_updated',
] as const;

export interface NewAuditEntry {
  actorUid: string;
  action: (typeof ADMIN_AUDIT_ACTIONS)[number];
  targetType?: string;
  targetId?: string;
  summary?: string;
  metadata?: Fields;
}

const auditLog = () => sbSupabase().collection('admin_audit_logs');

/** Returns the entry's id. */
export async function writeAdminAuditLog(entry: NewAuditEntry): Promise<string> {
  // Left-out fields are stored as empty texts or an empty object, so that readers find every field
  // of `AdminAuditLogEntry`.
  const { actorUid, action, targetType = '', targetId = '', summary = '', metadata = {} } = entry;
  if (!actorUid) throw new Error('actorUid is required');
  if (!action) throw new Error('action is required');
  // UTC in ISO format, taken from the clock where this runs and not from the caller.
  const createdAt = new Date().toISOString();
  const fields = { actorUid, action, targetType, targetId, summary, metadata, createdAt };
  return (await auditLog().add(fields)).id;
}

/**
 * Nothing is followed until the returned listener is called. The query asks for no order, so each
 * snapshot is sorted here. An entry written without a `targetType` has an empty one and is in
 * neither trail.
 */
const trail =
  (name: string, ...targetTypes: string[]): Listen<AdminAuditLogEntry> =>
  (onList, onError) =>
    auditLog()
      .where('targetType', 'in', targetTypes)
      .onSnapshot(
        (found) => onList(rowsOf<AdminAuditLogEntry>(found).sort(newestFirst)),
        (error) => {
          console.warn(`[CommandCenter] ${name} listener failed:`, error);
          onError(error);
        },
      );

export const listenForFinancialAuditTrail = trail('financial audit trail', 'wallet_payout_request');

export const listenForVerificationAuditTrail = trail(
  'verification audit trail',
  'wallet_verification_profile',
  'business_badge',
);

export const financialAudits = liveList(
  listenForFinancialAuditTrail,
  'Could not load financial audit trail',
  { readers: deskReaders.financialTrail },
);

export const verificationAudits = liveList(
  listenForVerificationAuditTrail,
  'Could not load verification audit trail',
  { readers: deskReaders.verificationTrail },
);
