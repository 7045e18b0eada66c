import { financialAudits, verificationAudits } from '../../audit/auditLog';
import { useCount } from '../useConsole';

/** Entries of both trails, as far as the person may see them. */
export function useAuditCount(): string {
  const counts = [useCount(financialAudits), useCount(verificationAudits)];
  const known = counts.map(Number).filter((count) => !Number.isNaN(count));
  return known.length ? String(known.reduce((sum, count) => sum + count)) : (counts[0] ?? '');
}
