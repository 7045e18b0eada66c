import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { firstText } from '@/base/fields';
import { Button } from '@/ui/Button';
import { Chip } from '@/ui/Chip';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import {
  auditFilters,
  createAuditViewer,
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
import { useConsole } from '../useConsole';

/** What staff have done in the web console. */
export function AuditLogViewer() {
  const page = useConsole();
  const viewer = page.keep(createAuditViewer);
  const { filter, search, retention } = useStore(viewer);
  return (
    <Block title="Mobile Audit Log Viewer">
      <NoteCard
        title="Audit Retention Controls"
        notes={[
          'Define how long mobile Durvane audit logs should remain visible before archival policy takes over.',
        ]}
      >
        <Choices
          choices={retentions}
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
        <Choices
          choices={auditFilters}
          chosen={filter}
          onChoose={(choice) => viewer.setState({ filter: choice })}
        />
      </NoteCard>
      <Entries
        list={governanceAudits}
        max={10}
        filter={(entry) => matchesAudit(entry, { filter, search })}
        empty={{
          icon: 'reader-outline',
          title: 'No Durvane audit event',
          note: 'Durvane governance audit logs will appear here.',
        }}
        describe={(entry) => {
          const actor =
            firstText(entry, 'commanderName', 'actorUid', 'commanderUid') || 'Unknown actor';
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

interface ChoicesProps<Choice> {
  choices: readonly Choice[];
  chosen: Choice;
  onChoose: (choice: Choice) => void;
}

const Choices = <Choice extends string>({ choices, chosen, onChoose }: ChoicesProps<Choice>) => (
  <View accessibilityRole="radiogroup" style={styles.choices}>
    {choices.map((choice) => (
      <Chip
        key={choice}
        label={choice.replace('_', ' ').toUpperCase()}
        selected={choice === chosen}
        onPress={() => onChoose(choice)}
      />
    ))}
  </View>
);

const styles = StyleSheet.create({
  // With the chips' own margin for fingers, a row takes 44 points.
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginVertical: spacing.tiny },
});
