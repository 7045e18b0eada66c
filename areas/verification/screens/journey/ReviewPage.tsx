/*
 * Lists every question with its stored answer for a last check. Whether personal details may be
 * edited decides how the page works: if so, each row opens its question and the button saves
 * through saveClaims. If not, the rows can't be tapped and the button just moves the phase on to
 * 'saved', without saving anything.
 */
import { useStore } from 'zustand';

import { countryWithCode } from '@/contract/countries';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Cell, Cells } from '@/ui/records/Cells';
import { claimQuestions } from '../../journey/claimQuestions';
import type { Journey } from '../../journey/journey';
import { goTo, saveClaims } from '../../journey/steps';
import { RequestedCorrection, Step } from '../pieces';
import { JourneyPage } from './JourneyPage';

/**
 * Country answers go through countryWithCode, while all others, dates included, appear as they are
 * stored. Whatever comes out empty reads "Not provided", so a skipped optional question still has
 * its row.
 */
export function ReviewPage({ journey }: { journey: Journey }) {
  const { claims, correctionReason, correctionSections, personalDetailsEditable } = useStore(
    journey.store,
  );
  const { isBusy } = useTaskOf(journey.tasks);
  return (
    <JourneyPage
      journey={journey}
      actions={
        personalDetailsEditable ? (
          <Button
            label="Save and continue"
            trailingIcon="arrow-forward"
            busy={isBusy}
            onPress={() => saveClaims(journey)}
          />
        ) : (
          <Button
            label="Continue without editing"
            trailingIcon="arrow-forward"
            onPress={() => journey.store.setState({ phase: 'saved' })}
          />
        )
      }
    >
      <Step
        n="CHECK YOUR ANSWERS"
        title="Does everything match your identity document?"
        body="Tap any answer to edit it. Your corrections will not be submitted until you explicitly save them."
      />
      <RequestedCorrection reason={correctionReason} sections={correctionSections} />
      <Cells>
        {claimQuestions.map(({ field, title, kind }, index) => (
          <Cell
            key={field}
            wide
            label={title}
            value={
              (kind === 'country' ? countryWithCode(claims[field]) : claims[field]) ||
              'Not provided'
            }
            {...(personalDetailsEditable && {
              trailing: <Icon name="pencil" size={18} color="mutedText" />,
              // The index is the question's place in claimQuestions, the same list in which
              // ClaimPage looks up its question by position. Filtering or sorting the rows here
              // would therefore open the wrong question.
              onPress: () => goTo(journey, 'claims', index),
            })}
          />
        ))}
      </Cells>
    </JourneyPage>
  );
}
