/*
 * Shows audit entries with a search field and a filter, plus a button to request an export and,
 * for some roles, a choice of retention. Filter, search text and retention sit in one store taken
 * from auditViewer(page). The fields write to it, the list is filtered with its values, and the
 * save and export actions are called with nothing but the page. Choosing a retention only changes
 * the store; the save action runs when its button is pressed.
 */
import { useStore } from 'zustand';

import { firstText } from '@/base/fields';
import { inWords } from '@/base/inWords';
import { deskDeciders } from '@/contract/staffRoles';
import { Button } from '@/ui/Button';
import { ChipChoices } from '@/ui/forms/Choices';
import { TextField } from '@/ui/TextField';
import {
  auditFilters,
  auditViewer,
  matchesAudit,
  requestMobileAuditExport,
  retentions,
  saveMobileAuditRetentionPolicy,
} from '../../governance/auditViewer';
import { governanceAudits } from '../../governance/governanceLists';
import { actionTitle } from '../pieces/actionTitle';
import { Block } from '../pieces/Block';
import { NoteCard } from '../pieces/NoteCard';
import { Entries } from '../pieces/Queue';
import { useConsole, useHasRole } from '../useConsole';

/** What staff have done. */
export function AuditLogViewer() {
  const page = useConsole();
  const viewer = auditViewer(page);
  // Reading the values through useStore redraws the block when one of them changes, and each
  // redraw gives the list a filter function with the current filter and search text.
  const { filter, search, retention } = useStore(viewer);
  // This is a hook, so it must run on every render, ahead of the condition that hides the
  // retention card. Search, filter and export have no role check here.
  const maySetRetention = useHasRole(deskDeciders.retention);
  return (
    <Block title="Mobile Audit Log Viewer">
      {maySetRetention && (
        <NoteCard
          title="Audit Retention Controls"
          notes={[
            'Define how long mobile Durvane audit logs should remain visible before archival policy takes over.',
          ]}
        >
          <ChipChoices
            choices={inCapitals(retentions)}
            chosen={retention}
            onChoose={(choice) => viewer.setState({ retention: choice })}
          />
          <Button
            compact
            kind="quiet"
            label="SAVE RETENTION POLICY"
            onPress={() => void saveMobileAuditRetentionPolicy(page)}
          />
        </NoteCard>
      )}
      <NoteCard
        title="Request Audit Export"
        notes={[
          'Queue a Durvane audit export based on the current mobile audit filter and search terms.',
        ]}
      >
        <Button
          compact
          kind="quiet"
          label="REQUEST EXPORT"
          onPress={() => void requestMobileAuditExport(page)}
        />
      </NoteCard>
      <NoteCard
        title="Mobile Audit Search"
        notes={['Search audit actions, actors, summaries, targets, and modules.']}
      >
        <TextField
          hidesLabel
          label="Search audit logs"
          placeholder="Search audit logs..."
          autoCapitalize="none"
          value={search}
          onChangeText={(text) => viewer.setState({ search: text })}
        />
      </NoteCard>
      <NoteCard
        title="Mobile Audit Filter"
        notes={['Filter Durvane audit events by governance area.']}
      >
        <ChipChoices
          choices={inCapitals(auditFilters)}
          chosen={filter}
          onChoose={(choice) => viewer.setState({ filter: choice })}
        />
      </NoteCard>
      <Entries
        title="Mobile Audit Log Viewer"
        list={governanceAudits}
        max={10}
        filter={(entry) => matchesAudit(entry, { filter, search })}
        empty={{
          icon: 'reader-outline',
          title: 'No Durvane audit event',
          note: 'Durvane governance audit logs will appear here.',
        }}
        describe={(entry) => {
          // The name is passed ahead of the two ids. The || covers an empty text as well as a
          // missing one, so the line never starts with a bare dot.
          const actor =
            firstText(entry, 'commanderName', 'actorUid', 'commanderUid') || 'Unknown actor';
          // With "u7" as the actor and no target, the second note reads "u7 · No target". The
          // first note has a fixed phrase for entries that yield neither a summary nor a module.
          return {
            title: actionTitle(entry.action, 'audit_event'),
            notes: [
              firstText(entry, 'summary', 'module') || 'Durvane governance event',
              `${actor} · ${firstText(entry, 'targetId') || 'No target'}`,
            ],
          };
        }}
      />
    </Block>
  );
}

/** "high_risk" shows as "HIGH RISK". */
const inCapitals = <Choice extends string>(choices: readonly Choice[]) =>
  choices.map((choice) => ({ value: choice, label: inWords(choice).toUpperCase() }));
