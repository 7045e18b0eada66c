/*
 * Leads through the steps of creating or editing a listing, one page at a time, and saves it at
 * the end. The current step lives in the form state, not here, so the step components, the marks
 * and the buttons all follow the same number. Back and the marks open a step by its number, "Next"
 * asks advanceListingStep to go on, and the last step runs saveMarketListing as a task. On a
 * cramped screen the marks and the footer give way to the page.
 */
import { type ComponentType, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { KeyboardSpace } from '@/ui/KeyboardSpace';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useIsCramped } from '@/ui/useIsCramped';
import { workspaceAlert } from '../../../../workspace/alerts';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../../workspace/screens/WorkspacePage';
import { closeListingForm, openStep, startOver } from '../../../listings/listingForm';
import { advanceListingStep, saveMarketListing } from '../../../listings/saveListing';
import { DetailsStep } from './DetailsStep';
import { FabricStep } from './FabricStep';
import { GarmentStep } from './GarmentStep';
import { MediaStep } from './MediaStep';
import { PriceStep } from './PriceStep';
import { ReviewStep } from './ReviewStep';
import { SizeStep } from './SizeStep';
import { StepMarks } from './StepMarks';
import { useListingForm } from './useListingForm';

/**
 * The order here is the order of the form. Steps count from 1 and the array from 0, so at step 3
 * steps[2] is Fabric, the open one, and steps[3] is Details, the next.
 */
const steps: { name: string; Step: ComponentType }[] = [
  { name: 'Garment', Step: GarmentStep },
  { name: 'Size', Step: SizeStep },
  { name: 'Fabric', Step: FabricStep },
  { name: 'Details', Step: DetailsStep },
  { name: 'Price', Step: PriceStep },
  { name: 'Media', Step: MediaStep },
  { name: 'Review', Step: ReviewStep },
];

/** Seven steps to a garment on the market. */
export function MarketListingForm() {
  const workspace = useWorkspace();
  const isCramped = useIsCramped();
  // isChanged only seeds the state below on the first render. Changes made during this visit
  // therefore do not bring up the notice about an unfinished listing.
  const { step, editedListing, isChanged } = useListingForm();
  // The form was left with something in it, and now goes on.
  const [isUnfinished, setUnfinished] = useState(isChanged);
  // While the save runs, isBusy disables "Back" and marks the publish button as busy. A failure
  // ends in an alert and closes nothing here, so the form stays open for another try.
  const saving = useTask('Unable to save Market listing.', {
    onFailure: (problem) => workspaceAlert(workspace, 'error', 'Market Listing Failed', problem),
  });
  const close = () => closeListingForm(workspace);
  // Goes back one step, and from the first one out of the form. The header's button calls close
  // instead and leaves from whichever step is open.
  const goBack = () => (step > 1 ? openStep(workspace, step - 1) : close());
  useBack(goBack);
  // A step number outside the list falls back to the first page, so there is something to render.
  const Step = steps[step - 1]?.Step ?? GarmentStep;
  // Undefined on the last step: at step 7 there is no steps[7], and the footer shows the save
  // button in place of "Next".
  const next = steps[step];
  // The page has the step as its key, so each step mounts a fresh page and nothing local to the
  // former one, such as its scroll position, carries over.
  return (
    <KeyboardSpace style={styles.page}>
      <ScreenHeader
        title={editedListing ? 'Edit Market Listing' : 'New Market Listing'}
        note="Ready-to-wear · T/B controlled pricing"
        onBack={close}
      />
      {!isCramped && (
        <StepMarks
          names={steps.map(({ name }) => name)}
          open={step}
          onOpen={(earlier) => openStep(workspace, earlier)}
        />
      )}
      <WorkspacePage key={step}>
        {isUnfinished && (
          <View style={styles.unfinished}>
            <Text variant="note" color="mutedText" style={styles.words}>
              You haven’t finished this listing yet.
            </Text>
            <Button
              compact
              kind="link"
              label="Start over"
              onPress={() => {
                // The notice has to be hidden by hand, as its state does not follow isChanged
                // after the first render.
                setUnfinished(false);
                startOver(workspace);
              }}
            />
          </View>
        )}
        <Step />
      </WorkspacePage>
      {!isCramped && (
        <View style={styles.footer}>
          <ButtonRow>
            {step > 1 && (
              <Button kind="quiet" label="← Back" disabled={saving.isBusy} onPress={goBack} />
            )}
            {next ? (
              <Button
                label={`Next: ${next.name} →`}
                onPress={() => {
                  // Going on counts as an answer to the notice, just as starting over does.
                  setUnfinished(false);
                  // No step number is passed, unlike with openStep: whether and where the form
                  // moves is left to this function.
                  advanceListingStep(workspace);
                }}
              />
            ) : (
              <Button
                label={editedListing ? 'Save Listing' : 'Publish Listing'}
                busy={saving.isBusy}
                busyLabel="Publishing…"
                onPress={() => void saving.run(() => saveMarketListing(workspace))}
              />
            )}
          </ButtonRow>
        </View>
      )}
      {/* "Publish Listing" takes the place of "Next". */}
      <DoublePressShield page={step} />
    </KeyboardSpace>
  );
}

/**
 * The words take the free width, which puts "Start over" at the end of the row.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  unfinished: { flexDirection: 'row', alignItems: 'center', marginVertical: -spacing.small },
  words: { flex: 1 },
  footer: { paddingHorizontal: spacing.gutter, paddingVertical: 10 },
});
