import { firstText } from '@/base/fields';
import { cases, exportRequests, investigations, notices } from '../../governance/governanceLists';
import type { DocumentRow } from '../../liveList';
import { Block } from '../pieces/Block';
import { NoteCard } from '../pieces/NoteCard';
import { useRows } from '../useConsole';

const countWithout = (status: string, rows: readonly DocumentRow[]) =>
  rows.filter((row) => firstText(row, 'status').toLowerCase() !== status).length;

export function GovernanceSnapshot() {
  const openCases = countWithout('closed', useRows(cases));
  const openInvestigations = countWithout('resolved', useRows(investigations));
  const queuedExports = countWithout('completed', useRows(exportRequests));
  const activeNotices = countWithout('archived', useRows(notices));
  return (
    <Block title="Mobile Governance Dashboard Summary">
      <NoteCard
        title="Governance Operations Snapshot"
        notes={[
          `Open Cases: ${openCases} · Open Investigations: ${openInvestigations}`,
          `Queued Exports: ${queuedExports} · Active Notices: ${activeNotices}`,
        ]}
      />
    </Block>
  );
}
