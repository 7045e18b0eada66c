/*
 * Shows the GPS step for one kind of place and switches between its introduction and the running
 * collection. The stage in the store selects the content, the button labels and which button can
 * be pressed. The buttons call `collectGps`, `proceed` or `resetGps`, and the screen redraws when
 * the store changes, so it keeps no state of its own.
 */
import { useStore } from 'zustand';

import type { LocationType } from '@/contract/verification/records';
import { Button } from '@/ui/Button';
import { SectionLabel } from '@/ui/SectionLabel';
import { collectGps, proceed, resetGps } from '../../locations/gps';
import type { Locations } from '../../locations/locations';
import { returnToProfile } from '../leaveVerification';
import { GpsIntroduction } from './GpsIntroduction';
import { GpsRun } from './GpsRun';
import { LocationsPage } from './LocationsPage';
import { StepsRow } from './StepsRow';

interface GpsScreenProps {
  locations: Locations;
  kind: LocationType;
}

export function GpsScreen({ locations, kind }: GpsScreenProps) {
  const { stage, readiness } = useStore(locations.store);
  // An error leads back to the introduction, where the same button starts another attempt under
  // the label 'Retry GPS collection'.
  const isWaiting = stage === 'idle' || stage === 'error';
  // The collection is reset before the screen is left. The button for this is missing while the
  // stage is 'submitting', in line with LocationsPage, which refuses to go back during that stage.
  const goOnLater = () => {
    resetGps(locations);
    returnToProfile();
  };
  return (
    <LocationsPage
      // Resets the scroll position.
      key={isWaiting ? 'introduction' : 'run'}
      locations={locations}
      actions={
        <>
          {isWaiting ? (
            <Button
              label={stage === 'error' ? 'Retry GPS collection' : 'Start GPS collection'}
              trailingIcon="arrow-forward"
              disabled={readiness !== 'yes'}
              onPress={() => collectGps(locations, kind)}
            />
          ) : (
            <Button
              label={stage === 'complete' ? 'Continue' : 'Continue after all samples'}
              disabled={stage !== 'complete'}
              onPress={() => proceed(locations)}
            />
          )}
          {stage !== 'submitting' && (
            <Button
              kind="link"
              compact
              label={
                isWaiting || stage === 'complete'
                  ? 'Save & continue later'
                  : 'Cancel and continue later'
              }
              onPress={goOnLater}
            />
          )}
        </>
      }
    >
      <StepsRow current={5} />
      <SectionLabel accessibilityRole="none">{`YOUR LOCATION · 5 OF 6 · ${kind} GPS`}</SectionLabel>
      {isWaiting ? (
        <GpsIntroduction locations={locations} kind={kind} />
      ) : (
        <GpsRun locations={locations} kind={kind} />
      )}
    </LocationsPage>
  );
}
