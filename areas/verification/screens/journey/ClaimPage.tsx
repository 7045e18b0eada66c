import { useState } from 'react';
import { useStore } from 'zustand';

import { dateFormat } from '@/base/dates';
import { parseDob } from '@/contract/verification/dateOfBirth';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { FieldButton } from '@/ui/forms/FieldButton';
import { TextField } from '@/ui/TextField';
import { typedCountryCode } from '../../countryCode';
import { type ClaimQuestion, claimQuestions } from '../../journey/claimQuestions';
import type { Journey } from '../../journey/journey';
import { continueClaim } from '../../journey/steps';
import { CountryName, Step } from '../pieces';
import { BirthDateSheet } from './BirthDateSheet';
import { JourneyPage } from './JourneyPage';

export function ClaimPage({ journey }: { journey: Journey }) {
  const { claimIndex, claims } = useStore(journey.store);
  const { problem } = useTaskOf(journey.tasks);
  const question = claimQuestions[claimIndex];
  if (!question) return null;
  const answer = claims[question.field];
  const Answer = question.kind === 'date' ? BirthDateField : TextAnswer;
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

function TextAnswer({ question, answer, error, onAnswer, onNext }: AnswerProps) {
  const isCountry = question.kind === 'country';
  return (
    <TextField
      autoFocus
      hidesLabel
      label={question.title}
      error={error}
      placeholder={question.placeholder}
      autoCapitalize={isCountry ? 'characters' : 'words'}
      autoCorrect={false}
      returnKeyType="next"
      submitBehavior="submit"
      right={isCountry && <CountryName code={answer} />}
      value={answer}
      onChangeText={(text) => onAnswer(isCountry ? typedCountryCode(text) : text)}
      onSubmitEditing={onNext}
    />
  );
}

/** For example March 7, 1990. */
const spokenDay = dateFormat({ month: 'long', day: 'numeric', year: 'numeric' }, 'en-US');

function BirthDateField({ question, answer, error, onAnswer }: AnswerProps) {
  const [isOpen, setOpen] = useState(false);
  const date = parseDob(answer);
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
