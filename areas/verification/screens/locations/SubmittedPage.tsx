/*
 * Tells the person that the case has been submitted and is under review. The button goes straight
 * to the profile, while the back arrow takes the way out of LocationsPage, which resets the GPS
 * state first.
 */
import { Button } from '@/ui/Button';
import { IconTile } from '@/ui/IconTile';
import type { Locations } from '../../locations/locations';
import { returnToProfile } from '../leaveVerification';
import { Step } from '../pieces';
import { LocationsPage } from './LocationsPage';

export const SubmittedPage = ({ locations }: { locations: Locations }) => (
  <LocationsPage
    locations={locations}
    actions={
      <Button label="Return to Profile" trailingIcon="arrow-forward" onPress={returnToProfile} />
    }
  >
    <IconTile icon="checkmark" size={64} round />
    <Step
      n="SUBMITTED"
      title="Your evidence is now under review."
      body="Orvanta will show the authoritative status when processing is complete. Do not upload identity evidence to another user or through chat."
    />
  </LocationsPage>
);
