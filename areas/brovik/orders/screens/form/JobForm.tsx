/*
 * Lays out the page for a new order: a header with picture and job reference, the sections from
 * jobFormSections, and a footer with one button. The page and the button read the same form
 * through useJobForm, so an edit in a section also changes what the button says and whether it can
 * be pressed. A saved draft in the form decides the next step: without one the button saves, with
 * one it opens the order.
 */
import { StyleSheet, View } from 'react-native';

import { textOf } from '@/base/fields';
import { useBack } from '@/navigation/useBack';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { useOwnHeader } from '@/ui/OwnHeader';
import { Screen } from '@/ui/Screen';
import { SmallPicture } from '@/ui/SmallPicture';
import { Text } from '@/ui/Text';
import { radii, sizes, spacing } from '@/ui/theme';
import { useIsCramped } from '@/ui/useIsCramped';
import { useGarmentPicture } from '../../../garments/screens/useGarmentPicture';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';
import { closeJobForm, missingInJob } from '../../jobForm';
import { openOrder, saveOrderDraft } from '../../takeJob';
import { jobFormSections } from './sections';
import { useJobForm } from './useJobForm';

/** Takes a job: first saved as a draft, then opened with its invoice. */
export function JobForm() {
  const workspace = useWorkspace();
  const { form } = useJobForm();
  // The close button and useBack share this, so both ways out leave the form through closeJobForm.
  const close = () => closeJobForm(workspace);
  useBack(close);
  useOwnHeader();
  const { savedDraftOrder: draft } = form;
  const isCramped = useIsCramped();
  const picture = useGarmentPicture()(form);
  // A draft's own reference comes first, then its serial number. With neither, as before the first
  // save, the caption leaves the reference out.
  const jobRef = textOf(draft?.jobRef) || draft?.serialNo;
  // A section that isn't shown leaves false in its slot, so the others keep their index as key and
  // don't lose their state when one comes or goes.
  return (
    <Screen
      aboveTabs
      header={
        <View style={styles.header}>
          {picture !== '' && <SmallPicture address={picture} style={styles.picture} />}
          <View style={styles.words}>
            <Text variant="strong" accessibilityRole="header">
              New Order
            </Text>
            <Text variant="caption" color="mutedText" numberOfLines={1}>
              {jobRef ? `Brovik Manager · Job Ref: ${jobRef}` : 'Brovik Manager'}
            </Text>
          </View>
          <IconButton icon="close" label="Close" color="text" onPress={close} />
        </View>
      }
      footer={!isCramped && <MainButton />}
    >
      {jobFormSections.map(
        ({ isShown, Section }, index) => (!isShown || isShown(form)) && <Section key={index} />,
      )}
    </Screen>
  );
}

function MainButton() {
  const workspace = useWorkspace();
  const { form } = useJobForm();
  const saving = useTask('The order could not be saved.');
  // Holds the words for what is still missing, and is empty once nothing is. The same text
  // replaces the hint and blocks the button, so a button blocked by it has the reason above it.
  const missing = missingInJob(form);
  const hasDraft = form.savedDraftOrder !== null;
  const hint = hasDraft
    ? 'Opening the saved order generates its Proforma Invoice.'
    : 'Save the order first. The PI is generated only when the saved order is opened.';
  return (
    <View style={styles.footer}>
      <Text variant="caption" color="mutedText" style={styles.hint}>
        {missing || hint}
      </Text>
      <Button
        label={hasDraft ? 'Open Order' : 'Save Order'}
        disabled={missing !== ''}
        busy={saving.isBusy}
        onPress={() =>
          void saving.run(() => (hasDraft ? openOrder(workspace) : saveOrderDraft(workspace)))
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  // Low, since it stays above a long form.
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    minHeight: sizes.header,
    paddingLeft: spacing.gutter,
    paddingRight: 10,
  },
  picture: { width: 40, height: 40, borderRadius: radii.tile },
  words: { flex: 1 },
  footer: {
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.snug,
  },
  hint: { textAlign: 'center' },
});
