import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { useLeave } from '@/navigation/useLeave';
import { useAppStore } from '@/store/appStore';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { createQuestionnaire, type QuestionnairePage } from '../questionnaire/questionnaire';
import { QuestionPage } from './questionnaire/QuestionPage';
import { ChaptersPage, ResumePage } from './questionnaire/ResumePage';
import { WelcomePage } from './questionnaire/WelcomePage';

/** The questionnaire of the professional biography. */
export function Mirel() {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  // The key opens it anew for another account.
  return <OwnQuestionnaire key={owner} owner={owner} />;
}

const pages = {
  welcome: WelcomePage,
  resume: ResumePage,
  chapters: ChaptersPage,
  question: QuestionPage,
};

const waiting: Partial<Record<QuestionnairePage, string>> = {
  checking: 'Checking Human Verification access…',
  restoring: 'Restoring your professional story…',
};

function OwnQuestionnaire({ owner }: { owner: string }) {
  const [questionnaire] = useState(() => createQuestionnaire(owner));
  const page = useStore(questionnaire.store, (state) => state.page);
  useEffect(() => {
    void questionnaire.open();
    return questionnaire.tasks.close;
  }, [questionnaire]);

  if (page === 'blocked') return <BlockedPage />;
  if (page === 'checking' || page === 'restoring') {
    return (
      <Screen scrolls={false}>
        <LoadingState label={waiting[page]} />
        <Text variant="note" color="mutedText" style={{ textAlign: 'center', padding: 40 }}>
          {waiting[page]}
        </Text>
      </Screen>
    );
  }
  const Page = pages[page];
  return <Page questionnaire={questionnaire} />;
}

function BlockedPage() {
  const router = useRouter();
  const leave = useLeave();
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
