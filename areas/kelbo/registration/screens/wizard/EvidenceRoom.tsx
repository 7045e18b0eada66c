/*
 * Lists a card for each kind of paper, with the files already received and a way to add more. The
 * cards follow EVIDENCE_SLOTS, and its key ties everything together: it picks the files out of the
 * draft, marks what is required and tells the wizard where a new file belongs.
 */
import { StyleSheet, View } from 'react-native';

import { EVIDENCE_SLOTS, requiredEvidence } from '@/contract/kelbo/registrationForm';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { PanelCard, TintedIcon } from '../../../workspace/screens/kit';
import { AddEvidence, EvidenceFiles } from '../EvidenceFiles';
import type { WizardPartProps } from './ReviewPanel';

/** The papers of a registration, by kind. */
export function EvidenceRoom({ wizard, draft }: WizardPartProps) {
  // Holds back adding and refreshing while another task of the wizard runs; the received files
  // stay in view.
  const { isBusy } = useTaskOf(wizard.tasks);
  // Worked out from the answers on every render, so a changed answer can mark other cards as
  // required. The mark only informs: a card without it takes files just the same.
  const required = requiredEvidence(draft.form_data);
  return (
    <>
      {EVIDENCE_SLOTS.map(({ key, title }) => (
        <PanelCard key={key}>
          <View style={styles.head}>
            <TintedIcon icon={key === 'premises' ? 'images-outline' : 'document-outline'} />
            <View style={styles.words}>
              <Text variant="strong">{title}</Text>
              {required.includes(key) && (
                <Text variant="note" color="pending">
                  Provisional requirement
                </Text>
              )}
            </View>
          </View>
          <EvidenceFiles
            files={draft.evidence.filter(({ slot }) => slot === key)}
            received="Received · not reviewed"
          />
          <AddEvidence
            subject={title}
            disabled={isBusy}
            onAdd={(source) => wizard.addEvidence(key, source)}
          />
        </PanelCard>
      ))}
      <Button
        compact
        kind="outlined"
        label="Refresh evidence"
        disabled={isBusy}
        onPress={wizard.refreshEvidence}
      />
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
});
