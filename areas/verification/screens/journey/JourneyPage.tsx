import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { notices } from '@/contract/verification/notices';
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

export const useIsSignedOut = (): boolean =>
  useAppStore((state) => !state.user?.apiSessionToken?.trim());

function fractionDone({ phase, consentIndex, claimIndex }: JourneyState): number {
  if (phase === 'welcome') return 0.05;
  if (phase === 'consent') return 0.1 + (0.3 * (consentIndex + 1)) / notices.length;
  if (phase === 'claims') return 0.4 + (0.45 * (claimIndex + 1)) / claimQuestions.length;
  return phase === 'review' ? 0.92 : 1;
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
  const { problem } = useTaskOf(journey.tasks);
  // Questions show it at their field.
  const showsError = !useIsSignedOut() && state.phase !== 'claims';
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
