/*
 * Lists the parts of a case that can be opened again and leads on to the review. The page turns
 * the progress and the summaries in the store into lines, and CorrectionLines drops those whose
 * sections may not be edited. Tapping a line opens another phase or pushes another route; nothing
 * is saved or submitted here. ReviewPage uses CorrectionLines and both route openers as well.
 */
import { router } from 'expo-router';
import { useStore } from 'zustand';

import { inWords } from '@/base/inWords';
import {
  type CaseSection,
  hasNoWorkplace,
  type LocationType,
} from '@/contract/verification/records';
import { locationOf } from '@/contract/verification/rules';
import { Button } from '@/ui/Button';
import { Cells } from '@/ui/records/Cells';
import {
  isEditable,
  type Locations,
  type LocationsPhase,
  openPhase,
} from '../../locations/locations';
import { Notice, Step } from '../pieces';
import { CorrectionLine } from './CorrectionLine';
import { LocationsPage } from './LocationsPage';

/**
 * The label is also the React key, so it has to be unique within one list.
 */
interface OfferedLine {
  label: string;
  value: string;
  /** Shown if one of these may be changed. */
  sections: CaseSection[];
  onPress: () => void;
}

/** Lists the parts of the case that the person may change. */
export function CorrectionLines({
  locations,
  lines,
}: {
  locations: Locations;
  lines: OfferedLine[];
}) {
  // The whole state is needed, since `isEditable` takes it to judge a section.
  const state = useStore(locations.store);
  // One editable section is enough. A line for 'identity_document' and 'face_capture' stays if
  // just 'face_capture' may be changed.
  const offered = lines.filter(({ sections }) =>
    sections.some((section) => isEditable(state, section)),
  );
  // Without this, an empty list would still draw its surrounding Cells.
  if (offered.length === 0) return null;
  return (
    <Cells>
      {offered.map(({ sections, ...line }) => (
        <CorrectionLine key={line.label} {...line} />
      ))}
    </Cells>
  );
}

/**
 * A push puts the route on top of this one, so the locations screen stays beneath it in the stack.
 */
export const openDetails = () => router.push('/human-verification');
export const openDocuments = () => router.push('/human-verification-documents');

export function OverviewPage({ locations }: { locations: Locations }) {
  const { progress, summaries } = useStore(locations.store);
  // If present, it changes the heading and adds a notice with the reason. An empty list of
  // sections joins to an empty text, and the notice then says 'No editable sections available'.
  const correction = progress?.correction;
  const workplace = progress && locationOf(progress, 'workplace');
  // False without progress, without a workplace claim, or with a type for which `hasNoWorkplace`
  // holds. The line for workplace GPS is then left out altogether.
  const hasWorkplace = Boolean(workplace) && !hasNoWorkplace(workplace?.workplace_type);
  // Goes by `gps_complete` in the progress of the case, not by samples in the store. Missing
  // progress or a missing claim counts as not recorded.
  const wasRecorded = (type: LocationType) =>
    Boolean(progress && locationOf(progress, type)?.gps_complete);
  // Returns a handler instead of opening the phase, so `open('review')` can be called while
  // rendering without any effect until the press.
  const open = (phase: LocationsPhase) => () => openPhase(locations, phase);
  const recorded = 'Previously recorded; tap to recollect';
  return (
    <LocationsPage
      locations={locations}
      actions={
        <Button
          label="Review before submitting"
          trailingIcon="arrow-forward"
          onPress={open('review')}
        />
      }
    >
      <Step
        n={`${correction ? 'CORRECTION REVIEW' : 'YOUR LOCATIONS'} · 5 OF 6`}
        title="Review and correct your details"
        body={`${correction ? 'Ridaviv Ozozaz has returned your case for review. ' : ''}Choose any section to correct; previous uploads are retained until you deliberately replace them.`}
      />
      {correction && (
        <Notice
          icon="alert-circle-outline"
          text={`Ridaviv Ozozaz requested: ${correction.reason}\nReopened: ${correction.sections.map(inWords).join(', ') || 'No editable sections available'}`}
        />
      )}
      <CorrectionLines
        locations={locations}
        lines={[
          {
            label: 'Identity details',
            value: 'Review names, date of birth and nationality',
            sections: ['personal_information'],
            onPress: openDetails,
          },
          {
            label: 'NIN and face evidence',
            value: `${summaries.document} · ${summaries.face}`,
            sections: ['identity_document', 'face_capture'],
            onPress: openDocuments,
          },
          {
            label: 'Residence',
            value: summaries.residence,
            sections: ['residence'],
            onPress: open('residence'),
          },
          {
            label: 'Residence GPS',
            value: wasRecorded('residence') ? recorded : 'Collect required presence evidence',
            sections: ['residence'],
            onPress: open('residenceGps'),
          },
          {
            label: 'Workplace',
            value: summaries.workplace,
            sections: ['workplace'],
            onPress: open('workplaceType'),
          },
          ...(hasWorkplace
            ? [
                {
                  label: 'Workplace GPS',
                  value: wasRecorded('workplace') ? recorded : 'Collect when applicable',
                  sections: ['workplace' as const],
                  onPress: open('workplaceGps'),
                },
              ]
            : []),
        ]}
      />
      <Notice text="Opening a section does not submit the case. Review every issue requested by Ridaviv Ozozaz before you choose to submit." />
    </LocationsPage>
  );
}
