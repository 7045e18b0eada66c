/*
 * Shows one question of the biography questionnaire with its answer controls, progress bar,
 * warnings and chapter status panel. The journey in the questionnaire's store decides what is
 * drawn: nodeOf turns it into the current question, and QuestionPage, Progress and AnswerArea each
 * subscribe to that same store. An answer travels up from AnswerArea to QuestionPage, which hands
 * it to the answer step or, on the last node, runs a local action instead. The task state in
 * questionnaire.tasks dims and blocks the answers while a step runs.
 */
import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useLeave } from '@/navigation/useLeave';
import { useDraft } from '@/store/useDraft';
import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Answers } from '@/ui/forms/Answers';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { StepBar } from '@/ui/records/StepBar';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing, useColors } from '@/ui/theme';
import { useIsCramped } from '@/ui/useIsCramped';
import { chapterStatus, choicesFor, lastNode, ownWords } from '../../questionnaire/graph';
import { MIREL_CHAPTERS } from '../../questionnaire/nodes';
import { answerDraft, nodeOf, type Questionnaire } from '../../questionnaire/questionnaire';
import { answer, goBack, later, skip } from '../../questionnaire/steps';
import { chapterIcon } from './chapterIcon';
import { PhotoProjection } from './PhotoProjection';
import { ShapePanel } from './ShapePanel';

interface QuestionProps {
  questionnaire: Questionnaire;
}

/**
 * The Screen is keyed by the current node, so moving to another question remounts everything below
 * it, including AnswerArea. The whole store is read here without a selector, so any change in it
 * renders the page again. In a cramped layout the footer is left out, and the close button in the
 * header remains as the way to save and leave.
 */
export function QuestionPage({ questionnaire }: QuestionProps) {
  const colors = useColors();
  const router = useRouter();
  const leave = useLeave();
  const { journey, warning } = useStore(questionnaire.store);
  const { isBusy } = useTaskOf(questionnaire.tasks);
  const { chapter, title, prompt } = nodeOf(journey);
  const isCramped = useIsCramped();

  // A step that still runs saves this point itself.
  const stop = async () => {
    // Leaving waits for the save to resolve. While another step runs, the second save is skipped
    // and the page is left at once.
    if (!isBusy) await later(questionnaire);
    leave();
  };
  // The keys must equal the choice texts of the last node letter for letter, because take looks
  // the action up by the text that was chosen. Partial makes the lookup possibly undefined.
  const finishings: Partial<Record<string, () => void>> = {
    'Preview My Professional Story': () => router.push('/mirel-profile'),
    'Review or add to a chapter': () => questionnaire.store.setState({ page: 'chapters' }),
    'Finish for now': () => void stop(),
  };
  // The last node is a menu rather than a question: there is nothing to skip on it, and its
  // choices lead elsewhere.
  const isLast = journey.currentNodeKey === lastNode;
  // On the last node a text without an entry in finishings does nothing, because of the optional
  // call. 'Finish for now', for example, runs stop and never reaches answer; on any other node the
  // same text would be submitted as an answer.
  const take = (text: string) => (isLast ? finishings[text]?.() : void answer(questionnaire, text));

  return (
    <Screen
      // Each question begins at the top.
      key={journey.currentNodeKey}
      header={<Progress questionnaire={questionnaire} onClose={() => void stop()} />}
      footer={
        !isCramped && (
          <View style={[styles.footer, { backgroundColor: colors.bar }]}>
            <Button
              kind="quiet"
              label="Back"
              disabled={!journey.branchHistory.length || isBusy}
              onPress={() => void goBack(questionnaire)}
            />
            <Button
              kind="quiet"
              label="Save & continue later"
              onPress={() => void stop()}
              style={styles.later}
            />
          </View>
        )
      }
    >
      {warning.message !== '' && (
        <View style={styles.warning}>
          <Banner kind="warning" message={warning.message} />
          {warning.blocked && (
            <Button
              compact
              kind="quiet"
              label="Open Human Verification"
              onPress={() => router.push('/human-verification')}
            />
          )}
        </View>
      )}
      <View style={styles.chapter}>
        <Icon name={chapterIcon(chapter)} size={20} color="accent" />
        <Text variant="label">{chapter}</Text>
        <Text variant="caption" color="mutedText" style={styles.thread}>
          {journey.currentThread}
        </Text>
      </View>
      <View style={styles.question}>
        <Text color="mutedText">{title}</Text>
        <Text variant="title">{prompt}</Text>
      </View>
      <View style={isBusy && styles.waiting}>
        <AnswerArea questionnaire={questionnaire} onAnswer={take} />
      </View>
      {isBusy && (
        <Text variant="note" color="mutedText" accessibilityLiveRegion="polite" style={styles.note}>
          Saving this exact point…
        </Text>
      )}
      {!isLast && (
        <Button
          compact
          kind="link"
          label="Skip this question"
          disabled={isBusy}
          onPress={() => void skip(questionnaire)}
        />
      )}
      <ShapePanel journey={journey} />
    </Screen>
  );
}

/**
 * Draws the header from its own subscription to the journey, apart from the rest of the store. A
 * step counts as filled only when its chapter has the status 'done', so a skipped chapter stays
 * unfilled even after the person has moved past it.
 */
function Progress({ questionnaire, onClose }: QuestionProps & { onClose: () => void }) {
  const journey = useStore(questionnaire.store, (state) => state.journey);
  // A chapter that is not in MIREL_CHAPTERS gives -1, which is raised to 0 so that the bar and the
  // count still point at a real step. A chapter at index 2 is shown as 3.
  const place = Math.max(MIREL_CHAPTERS.indexOf(nodeOf(journey).chapter), 0);
  return (
    <View style={styles.progress}>
      <IconButton icon="close" label="Save and close" color="text" onPress={onClose} />
      <StepBar
        open={place}
        steps={MIREL_CHAPTERS.map((chapter) => chapterStatus(chapter, journey) === 'done')}
      />
      <Text variant="caption" color="mutedText">
        {place + 1} of {MIREL_CHAPTERS.length}
      </Text>
    </View>
  );
}

interface AnswerAreaProps extends QuestionProps {
  onAnswer: (answer: string) => void;
}

/**
 * Picks one of three ways to answer, and the order matters: a photo step wins over everything,
 * then free text, then the list of choices. Free text appears when the node takes nothing else or
 * when the person asked to use their own words.
 */
function AnswerArea({ questionnaire, onAnswer }: AnswerAreaProps) {
  const { journey, isOwnWords, text } = useStore(questionnaire.store);
  const { photoStep, inputOnly, placeholder, prompt } = nodeOf(journey);
  const { establishedFacts: facts, currentNodeKey } = journey;
  // The draft is stored under a key made from the node, so words typed for one question don't turn
  // up in another. The photo step gets the same key.
  const form = answerDraft(currentNodeKey);
  const [typed, setTyped] = useDraft<string | null>(form, null);
  if (photoStep) {
    return <PhotoProjection form={form} answer={facts.professionalImages} onAnswer={onAnswer} />;
  }
  if (inputOnly || isOwnWords) {
    // Null means that nothing has been typed yet, in which case the text from the store is shown.
    const words = typed ?? text;
    return (
      <View style={styles.question}>
        <TextField
          autoFocus
          hidesLabel
          multiline
          label={prompt}
          placeholder={placeholder ?? 'Tell this part in your own words…'}
          value={words}
          onChangeText={(next) => {
            // The stored text is emptied at the first keystroke, since it would otherwise come
            // back as soon as the field is cleared. Deleting the last letter makes typed null,
            // words falls back to '' and the continue button is disabled.
            questionnaire.store.setState({ text: '', isOwnWords: true });
            setTyped(next || null);
          }}
        />
        <Button
          label="Continue my story"
          disabled={!words.trim()}
          onPress={() => onAnswer(words)}
        />
      </View>
    );
  }
  // The own-words choice is not an answer itself. It sets isOwnWords, which swaps this list for
  // the text field on the next render, while the other choices are passed on exactly as they are
  // written.
  return (
    <Answers
      answers={choicesFor(currentNodeKey, facts).map((choice) => ({
        value: choice,
        label: choice,
        icon: choice === ownWords ? ('create-outline' as const) : undefined,
      }))}
      onAnswer={(choice) =>
        choice === ownWords ? questionnaire.store.setState({ isOwnWords: true }) : onAnswer(choice)
      }
    />
  );
}

const styles = StyleSheet.create({
  progress: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    minHeight: 56,
    paddingLeft: spacing.small,
    paddingRight: spacing.gutter,
  },
  warning: { gap: spacing.small },
  chapter: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.small },
  thread: { flexShrink: 1 },
  question: { gap: spacing.small },
  waiting: { opacity: 0.5, pointerEvents: 'none' },
  note: { textAlign: 'center' },
  footer: {
    flexDirection: 'row',
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.snug,
  },
  later: { flex: 1 },
});
