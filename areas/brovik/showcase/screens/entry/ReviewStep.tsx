/*
 * Sums up the entry draft before it is stored and offers ways back to the step where each part can
 * be changed. Everything shown is read from the draft; nothing is edited here. Saving runs
 * `saveCatalogEntry` as a task, which supplies the busy state and the problem text for the banner.
 * There is no navigation after the save in this component, so leaving the form is not decided
 * here.
 */
import { StyleSheet, View } from 'react-native';

import { inWords } from '@/base/inWords';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { formatDayMonthYear } from '../../../records/work/orderDates';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import {
  entryForm,
  numberOfOrder,
  openStep,
  relatedOrderOf,
  saveCatalogEntry,
} from '../../entryForm';
import { labelOfSource } from '../../works';
import { StepPage } from './StepPage';

export function ReviewStep() {
  const workspace = useWorkspace();
  const draft = useSlice(entryForm, (now) => now.draft);
  // The text is the task's message for a failed save. While the task is busy the lower Back button
  // is disabled, whereas the header's back and both Edit links do not look at it.
  const saving = useTask('Unable to save Catalog entry.');
  // Photos are counted as the rest: 5 media with 2 videos give 3 photos. This holds as long as
  // media come in just these two types.
  const videos = draft.media.filter(({ type }) => type === 'video').length;
  // Pairs of label and value, turned into objects when drawn, where an empty value becomes a dash.
  // The related order shows its number when there is one and otherwise the bare id, so a link
  // stays visible even if its order cannot be found. `as const` keeps each pair a fixed tuple,
  // which the destructuring below needs for exact types.
  const facts = [
    ['Fabric', draft.fabric],
    ['Completion Date', formatDayMonthYear(draft.completionDate)],
    ['Job Source', labelOfSource(draft.jobSource)],
    ['Related Order', numberOfOrder(relatedOrderOf(workspace, draft)) || draft.relatedOrderId],
    ['Client Consent', inWords(draft.clientConsent)],
  ] as const;
  return (
    <StepPage title="Review Catalog Entry" step={2} onBack={() => openStep(workspace, 'media')}>
      <Card>
        <View style={styles.head}>
          <View style={styles.words}>
            <Text variant="heading">{draft.jobTitle || 'Untitled completed work'}</Text>
            <Text variant="note" color="mutedText">
              {draft.garmentType || 'Garment'}
            </Text>
          </View>
          <Button
            compact
            kind="link"
            label="Edit"
            accessibilityLabel="Edit Details"
            onPress={() => openStep(workspace, 'details')}
          />
        </View>
        <Text color="softText">{draft.description || 'No description.'}</Text>
        <Facts facts={facts.map(([label, value]) => ({ label, value: value || '—' }))} />
      </Card>
      <Card>
        <View style={styles.head}>
          <Text variant="strong" style={styles.words}>
            Media Summary
          </Text>
          <Button
            compact
            kind="link"
            label="Edit"
            accessibilityLabel="Edit Media"
            onPress={() => openStep(workspace, 'media')}
          />
        </View>
        <Facts
          facts={[
            { label: 'Photos', value: String(draft.media.length - videos) },
            { label: 'Videos', value: String(videos) },
          ]}
        />
      </Card>
      {saving.problem !== '' && <Banner kind="error" message={saving.problem} />}
      <ButtonRow>
        <Button
          kind="quiet"
          label="Back"
          disabled={saving.isBusy}
          onPress={() => openStep(workspace, 'media')}
        />
        <Button
          label="Save Catalog Entry"
          busy={saving.isBusy}
          onPress={() => void saving.run(() => saveCatalogEntry(workspace))}
        />
      </ButtonRow>
    </StepPage>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1 },
});
