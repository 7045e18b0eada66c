/*
 * Hosts the verification journey and shows the page for the phase in its store. The journey object
 * is made once per mount, runJourney works on it from an effect, and the screen reports to the
 * store whether it is seen. A loading state stands in until there is a phase.
 */
import { type ComponentType, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { DoublePressShield } from '@/ui/DoublePressShield';
import { useIsSeen } from '@/ui/IsShown';
import { LoadingState } from '@/ui/LoadingState';
import { createJourney, type Journey, type JourneyPhase } from '../journey/journey';
import { runJourney } from '../journey/journeyJobs';
import { ClaimPage } from './journey/ClaimPage';
import { ConsentPage } from './journey/ConsentPage';
import { JourneyPage } from './journey/JourneyPage';
import { ReviewPage } from './journey/ReviewPage';
import { SavedPage } from './journey/SavedPage';
import { StatusPage } from './journey/StatusPage';
import { WelcomePage } from './journey/WelcomePage';

const pages: Record<JourneyPhase, ComponentType<{ journey: Journey }>> = {
  welcome: WelcomePage,
  consent: ConsentPage,
  claims: ClaimPage,
  review: ReviewPage,
  saved: SavedPage,
  status: StatusPage,
};

export function HumanVerificationScreen() {
  const [journey] = useState(createJourney);
  // Whatever runJourney returns is handed to React as the cleanup for unmounting.
  useEffect(() => runJourney(journey), [journey]);
  const isSeen = useIsSeen();
  // Zustand merges this object into the state, so the other fields stay as they are.
  useEffect(() => journey.store.setState({ isSeen }), [journey, isSeen]);
  // The two indexes are read just for the key. Going from "claims 0 0" to "claims 0 1" keeps the
  // phase but changes the key, so the next claim gets a newly mounted page without the last one's
  // local state.
  const { phase, consentIndex, claimIndex } = useStore(journey.store);
  if (!phase) {
    return (
      <JourneyPage journey={journey}>
        <LoadingState />
      </JourneyPage>
    );
  }
  const Page = pages[phase];
  return (
    // The key resets the scroll position for each page.
    <View key={`${phase} ${consentIndex} ${claimIndex}`} style={styles.fill}>
      <Page journey={journey} />
      <DoublePressShield />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
