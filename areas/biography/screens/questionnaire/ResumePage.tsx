/*
 * Greets someone who returns to a started questionnaire and lets them go on, view their story,
 * pick a chapter or leave. Both pages navigate mainly by writing the page field of the
 * questionnaire's store, so whoever renders them has to react to that field. ChaptersPage adds a
 * jump: the chosen entry's node key goes to openChapter.
 */
import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useBack } from '@/navigation/useBack';
import { useLeave } from '@/navigation/useLeave';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Answers } from '@/ui/forms/Answers';
import { Icon } from '@/ui/Icon';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { nodeOf, type Questionnaire } from '../../questionnaire/questionnaire';
import { openChapter } from '../../questionnaire/steps';
import { answerText } from './photos';

interface PageProps {
  questionnaire: Questionnaire;
}

/** For people who come back. */
export function ResumePage({ questionnaire }: PageProps) {
  const router = useRouter();
  const leave = useLeave();
  const { journey, warning } = useStore(questionnaire.store);
  // Undefined when the history is empty, and the card then leaves out the last answer. The thread
  // above it falls back to the chapter name when it is empty.
  const last = journey.branchHistory.at(-1);
  // Returns a handler instead of acting at once, so open('chapters') can be given directly to
  // onPress.
  const open = (page: 'question' | 'chapters') => () => questionnaire.store.setState({ page });
  return (
    <Screen style={styles.page}>
      <Icon name="bookmark" size={32} color="accent" />
      <View style={styles.words}>
        <Text variant="title">Welcome back</Text>
        <Text variant="strong">Ready to continue your story?</Text>
        <Text color="mutedText">We saved exactly where you stopped.</Text>
      </View>
      {warning.message !== '' && <Banner kind="warning" message={warning.message} />}
      <Card style={styles.words}>
        <SectionLabel>Last time you were here</SectionLabel>
        <Text variant="strong">{journey.currentThread || journey.currentChapter}</Text>
        {last && (
          <Text color="softText" numberOfLines={4}>
            {answerText(last)}
          </Text>
        )}
        <Text variant="note" color="mutedText">
          “{nodeOf(journey).prompt}”
        </Text>
      </Card>
      <View style={styles.buttons}>
        <Button label="Continue Now" onPress={open('question')} />
        <Button kind="quiet" label="View My Story" onPress={() => router.push('/mirel-profile')} />
        <Button kind="quiet" label="Change Section" onPress={open('chapters')} />
        <Button kind="link" label="Not now" onPress={leave} />
      </View>
    </Screen>
  );
}

/**
 * Each value is the key of the node at which its chapter is entered, and the label is only what
 * people read. Choosing 'Skills & Craft' therefore calls openChapter with 'skills.primary'. A
 * renamed node has to be renamed here too, as plain strings get no check from the compiler.
 */
const chapters = [
  { value: 'presence.title', label: 'Professional Presence' },
  { value: 'identity.field', label: 'Your Beginning' },
  { value: 'skills.primary', label: 'Skills & Craft' },
  { value: 'language.has', label: 'Languages & Communication' },
  { value: 'employment.type', label: "Where You've Worked" },
  { value: 'education.type', label: 'Learning & Development' },
  { value: 'project.has', label: "What You've Built" },
  { value: 'achievement.has', label: 'Your Achievements' },
  { value: 'orvanta.activity', label: 'Your Orvanta Journey' },
];

/**
 * The header's back button and useBack share one handler, so both lead to the resume page. This
 * also holds when the chapters were opened from the last question.
 */
export function ChaptersPage({ questionnaire }: PageProps) {
  const goBack = () => questionnaire.store.setState({ page: 'resume' });
  useBack(goBack);
  return (
    <Screen header={<ScreenHeader title="Continue from a chapter" onBack={goBack} />}>
      <Answers answers={chapters} onAnswer={(key) => openChapter(questionnaire, key)} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { paddingTop: spacing.huge },
  words: { gap: spacing.tiny },
  buttons: { gap: spacing.small },
});
