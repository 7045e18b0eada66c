/*
 * Shows the two audit trails of the console, one for money and one for verifications. Both use the
 * same queue and the same description of an entry, and differ in their list, their length and the
 * words that stand in for missing values.
 */
import { inWords } from '@/base/inWords';
import { type AdminAuditLogEntry, financialAudits, verificationAudits } from '../../audit/auditLog';
import { actionTitle } from '../pieces/actionTitle';
import type { EntryContent } from '../pieces/Entry';
import { Queue } from '../pieces/Queue';

/** What stands in for a missing action, summary and target. */
const describeWith =
  (action: string, summary: string, target: string) =>
  (entry: AdminAuditLogEntry): EntryContent => ({
    title: actionTitle(entry.action, action),
    notes: [
      inWords(entry.summary || summary),
      `${entry.actorUid || 'unknown actor'} · ${entry.targetId || target}`,
    ],
    tag: 'AUDIT',
  });

/**
 * An entry with neither actor nor target reads "unknown actor · unknown request". Empty texts are
 * replaced as well.
 */
export const FinancialAuditTrail = () => (
  <Queue
    title="FINANCIAL AUDIT TRAIL"
    list={financialAudits}
    max={12}
    empty={{
      icon: 'reader-outline',
      title: 'No financial audit events',
      note: 'Cofra approval, rejection, hold, and settlement actions will appear here.',
    }}
    describe={describeWith('audit_event', 'Cofra financial action', 'unknown request')}
  />
);

/**
 * Shows up to 10 entries, where the financial trail has 12.
 */
export const VerificationAuditTrail = () => (
  <Queue
    title="VERIFICATION AUDIT TRAIL"
    list={verificationAudits}
    max={10}
    empty={{
      icon: 'reader-outline',
      title: 'No verification audit events',
      note: 'Verification approvals, holds, rejections, and badge changes will appear here.',
    }}
    describe={describeWith('verification_event', 'Verification governance event', 'unknown target')}
  />
);
