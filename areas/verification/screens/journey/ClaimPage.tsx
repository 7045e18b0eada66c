/*
 * Asks the questions about the person one at a time and writes each edit straight into the
 * journey's store, so the page keeps no draft of its own. The position in the store selects the
 * question, and the question's kind selects one of three field components that share one set of
 * props. Both the button and the keyboard's next key go through continueClaim. A problem reported
 * by the journey's tasks appears at the field instead of in the footer.
 */
import { useState } from 'react';
import { useStore } from 'zustand';

import { dateFormat } from '@/base/dates';
import { parseDob } from '@/contract/verification/dateOfBirth';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { CountryField } from '@/ui/forms/CountryField';
import { FieldButton } from '@/ui/forms/FieldButton';
import { TextField } from '@/ui/TextField';
import { type ClaimQuestion, claimQuestions } from '../../journey/claimQuestions';
import type { Journey } from '../../journey/journey';
import { continueClaim } from '../../journey/steps';
import { Step } from '../pieces';
import { BirthDateSheet } from './BirthDateSheet';
import { JourneyPage } from './JourneyPage';

export function ClaimPage({ journey }: { journey: Journey }) {
  const { claimIndex, claims } = useStore(journey.store);
  const { problem } = useTaskOf(journey.tasks);
  const question = claimQuestions[claimIndex];
  // A position outside the list finds no question, and then nothing is rendered, not even the
  // shared layout.
  if (!question) return null;
  const answer = claims[question.field];
  // A question that names no kind is answered as plain text.
  const Answer = answerFields[question.kind ?? 'text'];
  return (
    <JourneyPage
      journey={journey}
      actions={
        <Button
          label={question.isOptional && !answer ? 'Skip this question' : 'Continue'}
          trailingIcon="arrow-forward"
          onPress={() => continueClaim(journey)}
        />
      }
    >
      <Step
        n={`ABOUT YOU ${claimIndex + 1} OF ${claimQuestions.length}`}
        title={question.title}
        body={question.guidance}
      />
      <Answer
        key={question.field}
        question={question}
        answer={answer}
        error={problem}
        onAnswer={(text) => {
          // The store merges only at its top level, so the other answers must be copied here or
          // this edit would drop them.
          const answers = { ...claims, [question.field]: text };
          journey.store.setState({ claims: answers });
          journey.tasks.clear();
        }}
        onNext={() => continueClaim(journey)}
      />
    </JourneyPage>
  );
}

interface AnswerProps {
  question: ClaimQuestion;
  answer: string;
  error: string;
  onAnswer: (answer: string) => void;
  onNext: () => void;
}

/**
 * The submit behavior keeps the keyboard open when the next key is pressed. ClaimPage keys the
 * field by question, so each new question mounts a fresh field that takes the focus itself.
 */
const TextAnswer = ({ question, answer, error, onAnswer, onNext }: AnswerProps) => (
  <TextField
    autoFocus
    hidesLabel
    label={question.title}
    error={error}
    placeholder={question.placeholder}
    autoCapitalize="words"
    autoCorrect={false}
    returnKeyType="next"
    submitBehavior="submit"
    value={answer}
    onChangeText={onAnswer}
    onSubmitEditing={onNext}
  />
);

/**
 * Has no use for onNext: after choosing a country, the person moves on with the page's button.
 */
const CountryAnswer = ({ question, answer, error, onAnswer }: AnswerProps) => (
  <CountryField
    hidesLabel
    label={question.title}
    value={answer}
    error={error}
    onChange={onAnswer}
  />
);

/** For example March 7, 1990. */
const spokenDay = dateFormat({ month: 'long', day: 'numeric', year: 'numeric' }, 'en-US');

function BirthDateField({ question, answer, error, onAnswer }: AnswerProps) {
  const [isOpen, setOpen] = useState(false);
  const date = parseDob(answer);
  // A readable date is shown in words, such as March 7, 1990. Text that can't be parsed is
  // replaced by the prompt, and an empty answer stays empty so that the field has no value to
  // show.
  const shown = date ? spokenDay(date) : answer && 'Choose date of birth';
  return (
    <>
      <FieldButton
        hidesLabel
        label={question.title}
        accessibilityLabel="Choose date of birth"
        icon="calendar-outline"
        value={shown}
        placeholder={question.placeholder}
        error={error}
        onPress={() => setOpen(true)}
      />
      <BirthDateSheet
        visible={isOpen}
        answer={answer}
        onConfirm={onAnswer}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

/**
 * Each kind a question can have needs an entry here. The table may stand below ClaimPage because
 * it is read only when the page renders.
 */
const answerFields = { text: TextAnswer, country: CountryAnswer, date: BirthDateField };
