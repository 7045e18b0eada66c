import { storedJson } from '@/base/storage/storedKey';
import type { MirelJourney, MirelJourneyCheckpoint } from '@/contract/biography/records';

// Each person who uses the phone has entries of their own.
/** The questionnaire as it was last shown. */
export const journeyKey = storedJson<MirelJourney>('@Orvanta:Mirel:journey:', 'account');
/** What the server hasn't accepted yet. */
export const pendingCheckpointKey = storedJson<Omit<MirelJourneyCheckpoint, 'currentPrompt'>>(
  '@Orvanta:Mirel:pendingCheckpoint:',
  'account',
);
