/*
 * Gives the pages of the journey one frame: a header with a progress bar, the content, and a
 * footer for buttons and problems. It reads the whole journey state, works out from it how far the
 * bar is filled, and decides what going back means. The test for a signed-out person is exported
 * too, since pages need the same answer.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { notices } from '@/contract/verification/notices';
import { evidenceParts } from '@/contract/verification/rules';
import { useBack } from '@/navigation/useBack';
import { useAppStore } from '@/store/appStore';
import { useTaskOf } from '@/store/useTask';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { spacing } from '@/ui/theme';
import { claimQuestions } from '../../journey/claimQuestions';
import type { Journey, JourneyState } from '../../journey/journey';
import { stepBack } from '../../journey/steps';
import { leaveVerification } from '../leaveVerification';
import { Actions, ProgressBar } from '../pieces';

/**
 * A missing user, a missing token and a token of nothing but spaces all count as signed out.
 */
export const useIsSignedOut = (): boolean =>
  useAppStore((state) => !state.user?.apiSessionToken?.trim());

/** Of the whole verification: the consents, the parts of the evidence, and the submission. */
function fractionDone({ phase, consentIndex, claimIndex, ...state }: JourneyState): number {
  // The bar is divided into this many equal shares. If there were 4 parts of evidence, there would
  // be 6 shares.
  const whole = evidenceParts + 2;
  if (phase === 'welcome') return 0;
  // The consents fill the first share only: with 2 of 4 notices accepted, the bar stands at half a
  // share.
  if (phase === 'consent') return consentIndex / notices.length / whole;
  // Unsaved questions fill the second share, and the review counts as all of them answered. At
  // position 5 of 10 the bar stands at 1.5 shares. Once the claims are saved, reopening these
  // phases leaves the bar to the evidence count below.
  if (!state.areClaimsSaved && (phase === 'claims' || phase === 'review')) {
    const answered = phase === 'review' ? 1 : claimIndex / claimQuestions.length;
    return (1 + answered) / whole;
  }
  return phase === 'status' ? 1 : (1 + state.evidenceCount) / whole;
}

interface JourneyPageProps {
  journey: Journey;
  /** Buttons below the content. */
  actions?: ReactNode;
  children: ReactNode;
}

/** The layout that all pages of this screen share. */
export function JourneyPage({ journey, actions, children }: JourneyPageProps) {
  const state = useStore(journey.store);
  // A problem reaches the footer only if the page passes actions, because without them there is no
  // footer.
  const { problem } = useTaskOf(journey.tasks);
  // Questions show it at their field.
  const showsError = !useIsSignedOut() && state.phase !== 'claims';
  // Tries a step back within the journey first and leaves the screen only if there was none. The
  // header and useBack share this function, so both ways of going back act alike.
  const goBack = () => {
    if (!stepBack(journey)) leaveVerification();
  };
  useBack(goBack);
  return (
    <Screen
      header={
        <>
          <ScreenHeader title="Human Verification" onBack={goBack} />
          <View style={styles.progress}>
            <ProgressBar fraction={fractionDone(state)} />
          </View>
        </>
      }
      footer={actions && <Actions error={showsError ? problem : ''}>{actions}</Actions>}
      style={styles.page}
    >
      {children}
    </Screen>
  );
}

const styles = StyleSheet.create({
  progress: { marginHorizontal: spacing.gutter },
  page: { paddingTop: spacing.gutter },
});
