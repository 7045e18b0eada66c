/*
 * Shows a tailor one finished work from their catalog, with its provenance, and lets them edit or
 * delete it. Editing leaves this page for the entry form, at the step that fits the button
 * pressed. Deleting takes two presses: the first swaps the buttons for a confirmation, the second
 * runs the deletion as a task whose progress and failure appear here.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { textOf } from '@/base/fields';
import { inWords } from '@/base/inWords';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Confirmation } from '@/ui/forms/Confirmation';
import { IconButton } from '@/ui/IconButton';
import { Facts } from '@/ui/records/Facts';
import { Pill } from '@/ui/records/Pill';
import { spacing } from '@/ui/theme';
import type { BrovikCatalogItem } from '../../records/showcase/catalogue';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { type CatalogStep, deleteCatalogEntry, editCatalogEntry } from '../entryForm';
import { labelOfSource, readinessOf } from '../works';
import { OwnMedia } from './MediaSections';
import { WorkPage } from './WorkPage';

interface CatalogEntryDetailProps {
  work: BrovikCatalogItem;
  /**
   * Also called on the way to the form, not only when the tailor goes back.
   */
  onBack: () => void;
}

/** A finished work, for its tailor. */
export function CatalogEntryDetail({ work, onBack }: CatalogEntryDetailProps) {
  const workspace = useWorkspace();
  // Stays true when a deletion fails, so the confirmation remains below the error and can be
  // pressed again.
  const [isAsking, setAsking] = useState(false);
  // Supplies the banner's message and the busy state of the confirmation. An empty problem means
  // there is nothing to show.
  const deletion = useTask('Unable to delete Catalog entry.');
  // Without an order number the whole row is left out, whereas missing consent or visibility is
  // shown in words, as 'not recorded' and 'private'.
  const orderNo = work.relatedOrderNo;
  // The menu icon opens the form at 'settings', the Edit button at 'details'.
  const edit = (step: CatalogStep) => {
    // The form leads back to the list.
    onBack();
    editCatalogEntry(workspace, work, step);
  };
  return (
    <WorkPage
      work={work}
      Media={OwnMedia}
      onBack={onBack}
      menu={
        <IconButton
          icon="options-outline"
          label="Catalog Settings"
          onPress={() => edit('settings')}
        />
      }
      middle={
        <View style={styles.pills}>
          <Pill label="Completed" color="done" />
          <Pill label={readinessOf(work)} color="softText" />
        </View>
      }
    >
      <Card>
        <CardTitle>Authenticity & Provenance</CardTitle>
        <Facts
          facts={[
            { label: 'Source', value: labelOfSource(work.jobSource) },
            ...(orderNo ? [{ label: 'Related order', value: orderNo }] : []),
            {
              label: 'Client consent',
              value: inWords(textOf(work.clientConsent)) || 'not recorded',
            },
            { label: 'Visibility', value: inWords(textOf(work.visibility)) || 'private' },
          ]}
        />
      </Card>
      {deletion.problem !== '' && <Banner kind="error" message={deletion.problem} />}
      {isAsking ? (
        <Confirmation
          isDangerous
          sentence="Delete completed work?"
          subject={`${work.jobTitle} and its Catalog media will be removed. This action cannot be undone.`}
          action="Delete"
          isBusy={deletion.isBusy}
          onConfirm={() => void deletion.run(() => deleteCatalogEntry(workspace, work))}
          onCancel={() => setAsking(false)}
        />
      ) : (
        <ButtonRow>
          <Button kind="danger" label="Delete" onPress={() => setAsking(true)} />
          <Button label="Edit" onPress={() => edit('details')} />
        </ButtonRow>
      )}
    </WorkPage>
  );
}

const styles = StyleSheet.create({
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
