/*
 * Defines what staff can do in the governance queues, and runs it. `runGovernanceAction` looks up
 * an action by name, ties its `write` to the chosen record and hands it to `runAction` together
 * with the audit entry and the messages. `runAction` supplies the staff member whose id and name
 * are written. Most actions set a final status through `mark`; the other two add an export request
 * and update the retention policy. Who may do something is kept in the same table, and callers
 * read it through `rolesFor`.
 */
import { textOf } from '@/base/fields';
import { type AdminRole, deskDeciders } from '@/contract/staffRoles';
import { sbSupabase } from '@/server/documents';
import type { NewAuditEntry } from '../audit/auditLog';
import type { ConsolePage } from '../consolePage';
import type { DocumentRow } from '../liveList';
import { runAction, type StaffMember } from '../runAction';
import type { FinalStatus } from './governanceLists';

interface GovernanceAction {
  /** Who may do it. */
  roles: readonly AdminRole[];
  /**
   * Gets the record as the caller passed it. The two actions of the audit viewer get one made up
   * there, with the choices as its fields.
   */
  write: (record: DocumentRow, staff: StaffMember) => Promise<unknown>;
  /**
   * Has to be one of `ADMIN_AUDIT_ACTIONS`, so a new kind of action is added there first.
   */
  action: NewAuditEntry['action'];
  /**
   * The financial and verification trails select by this, and neither asks for a type used below.
   * These entries appear in `governanceAudits`, which reads the whole log.
   */
  targetType: string;
  summary: string;
  /** The record's fields that the audit entry repeats. */
  metadata: string[];
  success: string;
  failure: string;
}

const now = () => new Date().toISOString();

/** Writes the status, and who set it: `closedByUid`, `closedByName`, `closedAt`. */
const mark =
  (table: string, status: FinalStatus): GovernanceAction['write'] =>
  ({ id }, { uid, name }) => {
    // Taken once, so that `closedAt` and `updatedAt` are exactly the same.
    const time = now();
    const fields = {
      status,
      [`${status}ByUid`]: uid,
      [`${status}ByName`]: name,
      [`${status}At`]: time,
      updatedAt: time,
    };
    // Merged, so that the record keeps its other fields, such as the title and the type that its
    // row shows.
    return sbSupabase().collection(table).doc(id).set(fields, { merge: true });
  };

/**
 * Marks the export requests and the retention policy written here. What `mark` writes doesn't
 * carry it.
 */
const source = 'orvanta_mobile_security_tab';

/**
 * `satisfies` checks every entry and still keeps the exact keys, from which `GovernanceActionName`
 * is made. Each status given to `mark` is a final one, so the record no longer counts as open in
 * its queue.
 */
const actions = {
  approveMobileWorkflow: {
    roles: deskDeciders.workflows,
    write: mark('commander_approval_workflows', 'approved'),
    action: 'mobile_workflow_approved',
    targetType: 'commander_approval_workflow',
    summary: 'Approved Durvane workflow from Orvanta mobile security tab',
    metadata: ['workflowType', 'title'],
    success: 'Workflow approved ✓',
    failure: 'Workflow approval failed',
  },
  rejectMobileWorkflow: {
    roles: deskDeciders.workflows,
    write: mark('commander_approval_workflows', 'rejected'),
    action: 'mobile_workflow_rejected',
    targetType: 'commander_approval_workflow',
    summary: 'Rejected Durvane workflow from Orvanta mobile security tab',
    metadata: ['workflowType', 'title'],
    success: 'Workflow rejected',
    failure: 'Workflow rejection failed',
  },
  closeMobileCase: {
    roles: deskDeciders.cases,
    write: mark('commander_cases', 'closed'),
    action: 'mobile_case_closed',
    targetType: 'commander_case',
    summary: 'Closed Durvane governance case from Orvanta mobile security tab',
    metadata: ['caseType', 'title'],
    success: 'Governance case closed ✓',
    failure: 'Case close failed',
  },
  resolveMobileInvestigation: {
    roles: deskDeciders.cases,
    write: mark('commander_investigations', 'resolved'),
    action: 'mobile_investigation_resolved',
    targetType: 'commander_investigation',
    summary: 'Resolved Durvane investigation from Orvanta mobile security tab',
    metadata: ['investigationType', 'subject'],
    success: 'Investigation resolved ✓',
    failure: 'Investigation resolve failed',
  },
  completeMobileExport: {
    roles: deskDeciders.exports,
    write: mark('commander_export_requests', 'completed'),
    action: 'mobile_export_completed',
    targetType: 'commander_export_request',
    summary: 'Marked Durvane export request completed from Orvanta mobile security tab',
    metadata: ['reportType', 'period'],
    success: 'Export marked completed ✓',
    failure: 'Export completion failed',
  },
  archiveMobileNotification: {
    roles: deskDeciders.notices,
    write: mark('governance_notifications', 'archived'),
    action: 'mobile_notification_archived',
    targetType: 'governance_notification',
    summary: 'Archived Durvane governance notification from Orvanta mobile security tab',
    metadata: ['title', 'audience'],
    success: 'Notification archived ✓',
    failure: 'Notification archive failed',
  },
  requestMobileAuditExport: {
    roles: deskDeciders.exports,
    // Adds a row instead of changing one, so each request is separate. 'queued' isn't a final
    // status, so the request counts as open in `exportRequests` until `completeMobileExport` sets
    // it to 'completed'. An empty search is noted as 'none', as in "Filter=case, Search=none".
    write({ id, filter, search }, { uid, name }) {
      const time = now();
      return sbSupabase()
        .collection('commander_export_requests')
        .add({
          reportType: id,
          period: 'manual',
          status: 'queued',
          note: `Mobile audit export requested. Filter=${filter}, Search=${search || 'none'}`,
          requestedByUid: uid,
          requestedByName: name,
          source,
          createdAt: time,
          updatedAt: time,
        });
    },
    action: 'mobile_audit_export_requested',
    targetType: 'commander_export_request',
    summary: 'Requested Durvane audit export from Orvanta mobile security tab',
    metadata: ['filter', 'search'],
    success: 'Audit export request queued ✓',
    failure: 'Audit export request failed',
  },
  saveMobileAuditRetentionPolicy: {
    roles: deskDeciders.retention,
    // Always the same document for the same id, so a save replaces the previous retention and who
    // set it. Merging leaves its other fields alone.
    write: ({ id, retention }, { uid, name }) =>
      sbSupabase()
        .collection('wallet_policies')
        .doc(id)
        .set(
          { retention, updatedByUid: uid, updatedByName: name, updatedAt: now(), source },
          { merge: true },
        ),
    action: 'mobile_audit_retention_policy_updated',
    targetType: 'wallet_policy',
    summary: 'Updated mobile Durvane audit retention policy',
    metadata: ['retention'],
    success: 'Audit retention policy saved ✓',
    failure: 'Retention policy failed',
  },
} satisfies Record<string, GovernanceAction>;

export type GovernanceActionName = keyof typeof actions;

/**
 * Lets a caller find out who may do something without running it.
 */
export const rolesFor = (name: GovernanceActionName): readonly AdminRole[] => actions[name].roles;

export function runGovernanceAction(
  page: ConsolePage,
  name: GovernanceActionName,
  record: DocumentRow,
): Promise<void> {
  // The roles are left out here, as they aren't part of what `runAction` gets.
  const { write, action, targetType, summary, metadata, success, failure } = actions[name];
  // The metadata is copied from the record as it was passed in, not as it is after the write.
  // Closing a case records its `caseType` and `title` as texts. For an export request, the
  // `targetId` is the id of the report, not that of the row added.
  return runAction(page, {
    write: (staff) => write(record, staff),
    audit: {
      action,
      targetType,
      targetId: record.id,
      summary,
      metadata: Object.fromEntries(metadata.map((field) => [field, textOf(record[field])])),
    },
    success,
    failure,
  });
}
