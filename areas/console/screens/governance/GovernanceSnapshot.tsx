/*
 * Sums up four governance lists in two lines of text, counting only what each list itself regards
 * as open.
 */
import { cases, exportRequests, investigations, notices } from '../../governance/governanceLists';
import type { DocumentRow, LiveList } from '../../liveList';
import { Block } from '../pieces/Block';
import { NoteCard } from '../pieces/NoteCard';
import { useCount } from '../useConsole';

/**
 * Each list brings its own openOf, so the rule for what is open stays with the list and isn't
 * repeated here.
 */
const useOpenCount = (list: LiveList<DocumentRow>) => useCount(list, list.openOf);

export const GovernanceSnapshot = () => (
  <Block title="Mobile Governance Dashboard Summary">
    <NoteCard
      title="Governance Operations Snapshot"
      notes={[
        `Open Cases: ${useOpenCount(cases)} · Open Investigations: ${useOpenCount(investigations)}`,
        `Queued Exports: ${useOpenCount(exportRequests)} · Active Notices: ${useOpenCount(notices)}`,
      ]}
    />
  </Block>
);
