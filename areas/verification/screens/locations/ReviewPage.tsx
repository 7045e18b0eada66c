/*
 * Shows the summaries of a case for a last look before it is submitted. Its lines lead back to the
 * sections that may still be edited, by way of the CorrectionLines it shares with the overview.
 * The check box writes `isConfirmed` to the store, and the submit button stays disabled until that
 * is true.
 */
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CheckBox } from '@/ui/forms/CheckBox';
import { type Locations, openPhase } from '../../locations/locations';
import { submit } from '../../locations/submission';
import { Notice, Step } from '../pieces';
import { LocationsPage } from './LocationsPage';
import { CorrectionLines, openDetails, openDocuments } from './OverviewPage';

/**
 * The first two lines open the same route but depend on different sections. If just 'face_capture'
 * is editable, both appear; if just 'identity_document' is, the face line is left out.
 */
export function ReviewPage({ locations }: { locations: Locations }) {
  const { summaries, isConfirmed } = useStore(locations.store);
  // These are the same tasks that LocationsPage watches, so a problem they report appears above
  // the buttons of this page.
  const { isBusy } = useTaskOf(locations.tasks);
  return (
    <LocationsPage
      locations={locations}
      actions={
        <>
          <Button
            label="Submit Human Verification"
            busy={isBusy}
            busyLabel="Submitting…"
            disabled={!isConfirmed}
            onPress={() => submit(locations)}
          />
          <Button
            kind="link"
            compact
            label="Back to corrections"
            onPress={() => openPhase(locations, 'overview')}
          />
        </>
      }
    >
      <Step
        n="FINAL REVIEW · 6 OF 6"
        title="Review before submission"
        body="Nothing has been sent yet. Tap Edit to correct any information, or return to the correction overview."
      />
      <CorrectionLines
        locations={locations}
        lines={[
          {
            label: 'NIN evidence',
            value: summaries.document,
            sections: ['identity_document', 'face_capture'],
            onPress: openDocuments,
          },
          {
            label: 'Applicant face',
            value: summaries.face,
            sections: ['face_capture'],
            onPress: openDocuments,
          },
          {
            label: 'Residence',
            value: summaries.residence,
            sections: ['residence'],
            // Residence and workplace are phases of this screen and are opened through the store,
            // whereas documents and personal details are routes of their own.
            onPress: () => openPhase(locations, 'residence'),
          },
          {
            label: 'Workplace',
            value: summaries.workplace,
            sections: ['workplace'],
            // Begins at the choice of the workplace type rather than at the address form, so that
            // the type can be corrected too.
            onPress: () => openPhase(locations, 'workplaceType'),
          },
          {
            label: 'Identity claims',
            value: 'Review or correct personal details',
            sections: ['personal_information'],
            onPress: openDetails,
          },
        ]}
      />
      <Card padded={false}>
        <CheckBox
          inset
          label="I have reviewed these details and corrected the sections requested by Ridaviv Ozozaz."
          isChecked={isConfirmed}
          onChange={(isChecked) => locations.store.setState({ isConfirmed: isChecked })}
        />
      </Card>
      <Notice text="Submission sends the case for authoritative review. It does not mean the evidence or live presence has been verified." />
    </LocationsPage>
  );
}
