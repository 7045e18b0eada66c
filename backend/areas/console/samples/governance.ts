/*
 * Holds made-up cases for the tables of the governance desk and inserts them on request. The data
 * is fixed; addRows gives each row its id and time of creation when it is inserted, so filling
 * twice adds the same cases under new ids.
 */
import type { Backend } from '../../area';
import { addRows } from './addRows';

/**
 * The keys are the real table names. Rows in one list need the same fields, because addRows takes
 * the columns from the first. The rights tests read a row from each of these tables after filling
 * them, so a table removed here leaves them without a sample.
 */
const tables: Record<string, object[]> = {
  commander_approval_workflows: [
    { title: 'Raise the daily withdrawal limit', workflowType: 'policy_change' },
    { title: 'Give Halima Bello the role Auditor', workflowType: 'role_assignment' },
  ].map((workflow) => ({ ...workflow, status: 'pending', requestedByName: 'Tunde Bakare' })),
  commander_cases: [
    {
      title: 'Shop sells under another tailor’s name',
      caseType: 'impersonation',
      status: 'open',
      priority: 'high',
      target: 'Aso Stitches, Kano',
    },
    {
      title: 'Client disputes three orders',
      caseType: 'dispute',
      status: 'open',
      priority: 'medium',
      target: '+2348035550144',
    },
  ],
  commander_investigations: [
    {
      subject: 'Five accounts on one phone',
      investigationType: 'identity',
      status: 'open',
      target: 'Device 7f3a91',
    },
  ],
  commander_export_requests: [
    {
      reportType: 'monthly_withdrawals',
      period: 'last_month',
      status: 'queued',
      requestedByName: 'Ngozi Ubah',
    },
  ],
  governance_notifications: [
    {
      title: 'Maintenance on Sunday',
      audience: 'commanders',
      status: 'sent',
      message: 'The web console is closed from 2 to 4 in the morning.',
    },
  ],
  commander_audit_logs: [
    {
      action: 'role_assigned',
      module: 'governance',
      targetType: 'commander_user',
      targetId: 'halima.bello',
      summary: 'Proposed Halima Bello as Auditor',
      commanderName: 'Tunde Bakare',
    },
    {
      action: 'cofra_limit_reviewed',
      module: 'cofra',
      targetType: 'wallet_policy',
      targetId: 'daily_limit',
      summary: 'Reviewed the daily withdrawal limit',
      commanderName: 'Ngozi Ubah',
    },
  ],
};

export async function addGovernance({ database }: Backend) {
  // One table after the other, in the order above. If an insert fails, the later tables are not
  // reached.
  for (const [table, rows] of Object.entries(tables)) await addRows(database, table, rows);
}
