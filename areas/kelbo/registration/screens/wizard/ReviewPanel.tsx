/*
 * Shows the outcome of a submitted registration, and the ways out once it can't be edited. It
 * serves as the whole page for a read-only draft and as a card above the form for one that needs
 * correcting. The labels and the props kept here are shared with the other parts of the wizard.
 */
import type { RegistrationDraft } from '@/contract/kelbo/registration';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { PanelCard } from '../../../workspace/screens/kit';
import { isReadOnly, type Wizard } from '../../wizard';

/**
 * Keyed by plain strings, so the compiler doesn't notice a status that is missing. The panel then
 * shows an empty title, and the start page reads the same record for its cards.
 */
export const reviewLabels: Record<string, string> = {
  submitted: 'Under Ridaviv Ozozaz review',
  held: 'On hold',
  corrections_requested: 'Corrections requested',
  review_cleared: 'Registration review cleared — admission pending',
  rejected: 'Registration declined',
};

/** What every part of an open registration gets. */
export interface WizardPartProps {
  wizard: Wizard;
  draft: RegistrationDraft;
}

/** What the office says to a submitted registration. */
export function ReviewPanel({ wizard, draft }: WizardPartProps) {
  const { isBusy } = useTaskOf(wizard.tasks);
  const { review } = draft;
  // Lets the editor place the panel without checking first whether there has been a review.
  if (!review) return null;
  // Decides the sentence and the buttons together. An editable draft gets no buttons for leaving
  // here, since the editor below has its own.
  const isClosed = isReadOnly(draft);
  return (
    <>
      <PanelCard>
        <Text variant="strong">{reviewLabels[review.status] ?? ''}</Text>
        <Text variant="note" color="mutedText">{`Application version ${review.version}`}</Text>
        {review.reason !== '' && <Text>{review.reason}</Text>}
        <Text variant="note" color="mutedText">
          {isClosed
            ? 'Submitted version is read-only.'
            : 'Edit the draft and submit a corrected version.'}
        </Text>
        <Button
          compact
          kind="outlined"
          label="Refresh review status"
          disabled={isBusy}
          onPress={wizard.refreshReview}
        />
      </PanelCard>
      {isClosed && (
        <>
          <Button
            kind="outlined"
            label="Return to applications"
            disabled={isBusy}
            onPress={wizard.returnToDrafts}
          />
          <Button kind="outlined" label="Close" disabled={isBusy} onPress={wizard.leave} />
        </>
      )}
    </>
  );
}
