/*
 * Opens the questionnaire of the signed-in account and shows the page its store names. Mounting
 * creates one questionnaire for the owner and opens it; unmounting closes its tasks. Access that
 * is blocked or could not be checked gets a page of its own, as do the waiting states, and the
 * remaining pages come from a lookup table. While access is blocked and the page is seen, the
 * check is repeated until the store moves on to another page.
 */
import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useLeave } from '@/navigation/useLeave';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { useAppStore } from '@/store/appStore';
import { Button } from '@/ui/Button';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { EmptyState } from '@/ui/EmptyState';
import { ErrorState } from '@/ui/ErrorState';
import { useIsSeen } from '@/ui/IsShown';
import { Screen } from '@/ui/Screen';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import {
  createQuestionnaire,
  type Questionnaire,
  type QuestionnairePage,
} from '../questionnaire/questionnaire';
import { QuestionPage } from './questionnaire/QuestionPage';
import { ChaptersPage, ResumePage } from './questionnaire/ResumePage';
import { WelcomePage } from './questionnaire/WelcomePage';

/** The questionnaire of the professional biography. */
export function Mirel() {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  // The key opens it anew for another account.
  return <OwnQuestionnaire key={owner} owner={owner} />;
}

/**
 * Holds just the pages that remain after the early returns in OwnQuestionnaire. A new page name
 * needs either an entry here or a return there.
 */
const pages = {
  welcome: WelcomePage,
  resume: ResumePage,
  chapters: ChaptersPage,
  question: QuestionPage,
};

/**
 * Texts for the two states that show the spinner.
 */
const waiting: Partial<Record<QuestionnairePage, string>> = {
  checking: 'Checking Human Verification access…',
  restoring: 'Restoring your professional story…',
};

function OwnQuestionnaire({ owner }: { owner: string }) {
  // The initializer function runs once per mount. Calling createQuestionnaire directly would build
  // a new one on every render.
  const [questionnaire] = useState(() => createQuestionnaire(owner));
  const { page, journey } = useStore(questionnaire.store);
  useEffect(() => {
    void questionnaire.open();
    // React calls this without an object before the dot, so close must not depend on this.
    return questionnaire.tasks.close;
  }, [questionnaire]);

  if (page === 'blocked') return <BlockedPage questionnaire={questionnaire} />;
  if (page === 'unchecked') return <UncheckedPage questionnaire={questionnaire} />;
  if (page === 'checking' || page === 'restoring') {
    return (
      <Screen scrolls={false} style={styles.waiting}>
        <Spinner />
        <Text variant="note" color="mutedText" accessibilityLiveRegion="polite">
          {waiting[page]}
        </Text>
      </Screen>
    );
  }
  const Page = pages[page];
  return (
    <View style={styles.fill}>
      <Page questionnaire={questionnaire} />
      {/* A second tap would answer the question that has just come. */}
      <DoublePressShield page={`${page} ${journey.currentNodeKey}`} />
    </View>
  );
}

/**
 * Retrying calls the same open as mounting does, and the store then decides which page follows.
 */
function UncheckedPage({ questionnaire }: { questionnaire: Questionnaire }) {
  const problem = useStore(questionnaire.store, (state) => state.problem);
  const leave = useLeave();
  return (
    <Screen>
      <ErrorState title={problem} onRetry={() => void questionnaire.open()} />
      <Button kind="link" label="Return to Profile" onPress={leave} />
    </Screen>
  );
}

/** In milliseconds. */
const checkInterval = 12_000;

function BlockedPage({ questionnaire }: { questionnaire: Questionnaire }) {
  const router = useRouter();
  const leave = useLeave();
  const isSeen = useIsSeen();
  useEffect(() => {
    // No checks run while the page is out of sight. Becoming visible again runs the effect anew,
    // with a check at once.
    if (!isSeen) return undefined;
    // Without a connection, the next time tells.
    const check = () => void questionnaire.checkAgain().catch(() => {});
    check();
    // Repeats every 12,000 ms, that is every 12 seconds. The returned function is the effect's
    // cleanup, so the repetition ends when the page is hidden or another one takes its place.
    return repeatInForeground(check, checkInterval);
  }, [questionnaire, isSeen]);
  return (
    <Screen>
      <EmptyState
        icon="shield-checkmark-outline"
        title="Human Verification access is required"
        note="Verify your identity or obtain approved temporary PoP access. Existing story progress is preserved."
      >
        <Button
          label="Open Human Verification"
          onPress={() => router.push('/human-verification')}
        />
        <Button kind="link" label="Return to Profile" onPress={leave} />
      </EmptyState>
    </Screen>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  waiting: { alignItems: 'center', justifyContent: 'center', gap: spacing.medium },
});
