import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { parseDob } from '@/contract/verification/dateOfBirth';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { typedCountryCode } from '../../countryCode';
import { spokenDay } from '../../journey/birthDatePicker';
import { type ClaimQuestion, claimQuestions } from '../../journey/claimQuestions';
import type { Journey } from '../../journey/journey';
import { continueClaim } from '../../journey/steps';
import { Step } from '../pieces';
import { BirthDateSheet } from './BirthDateSheet';
import { JourneyPage } from './JourneyPage';

export function ClaimPage({ journey }: { journey: Journey }) {
  const { claimIndex, claims, error } = useStore(journey.store);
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
        error={error}
        onAnswer={(text) =>
          journey.store.setState((state) => ({
            claims: { ...state.claims, [question.field]: text },
            error: '',
          }))
        }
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
      value={answer}
      onChangeText={(text) => onAnswer(isCountry ? typedCountryCode(text) : text)}
      onSubmitEditing={onNext}
    />
  );
}

function BirthDateField({ question, answer, error, onAnswer }: AnswerProps) {
  const colors = useColors();
  const [isOpen, setOpen] = useState(false);
  const date = parseDob(answer);
  const shown = date ? spokenDay(date) : answer && 'Choose date of birth';
  return (
    <>
      <Touchable
        accessibilityLabel="Choose date of birth"
        accessibilityValue={{ text: shown }}
        onPress={() => setOpen(true)}
        style={[
          styles.date,
          { backgroundColor: colors.surface, borderColor: error ? colors.danger : colors.outline },
        ]}
      >
        <Icon name="calendar-outline" size={20} color="mutedText" />
        <Text color={shown ? 'text' : 'mutedText'} style={styles.fill}>
          {shown || question.placeholder}
        </Text>
        <Icon name="chevron-down" size={16} color="mutedText" />
      </Touchable>
      {Boolean(error) && (
        <Text variant="caption" color="dangerText" accessibilityLiveRegion="polite">
          {error}
        </Text>
      )}
      <BirthDateSheet
        visible={isOpen}
        answer={answer}
        onConfirm={onAnswer}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  date: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: sizes.button,
    paddingHorizontal: 14,
    paddingVertical: spacing.snug,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
});
