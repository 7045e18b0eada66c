import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { BcgCardDocument } from '@/contract/cards/document';
import { useBack } from '@/navigation/useBack';
import type { PickedImage } from '@/platform/media/imageLibrary';
import { files } from '@/platform/storage/files';
import { keepDraftFile, removeDraftFiles } from '@/store/draftFiles';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { BCG_DEFAULT_BUSINESS_DETAILS, type BcgBusinessDetails } from '../../company/details';
import { createStructuredBusinessCard } from '../../company/structuredCard';
import { refusalOf, type WizardStep, wizardSteps } from '../../company/wizard';
import { createCompanyCard } from '../../studio/creation';
import { errorText } from '../../studio/studio';
import { StudioPage } from '../library/StudioPage';
import { WayChoice, type WayChoiceProps } from '../library/WayChoice';
import { useIsBusy, useStudio } from '../studioContext';
import { BackStep } from './BackStep';
import { ColourStep } from './ColourStep';
import { ContactStep } from './ContactStep';
import { IdentityStep } from './IdentityStep';
import { ReviewStep } from './ReviewStep';
import type { StepProps } from './steps.types';

const steps: Record<WizardStep, { title: string; Step: (props: StepProps) => React.ReactNode }> = {
  identity: { title: 'Company identity', Step: IdentityStep },
  contact: { title: 'Contact details', Step: ContactStep },
  back: { title: 'Back of card', Step: BackStep },
  colour: { title: 'Colour design', Step: ColourStep },
  review: { title: 'Review both sides', Step: ReviewStep },
};

function buildOrNull(details: BcgBusinessDetails, hasLogo: boolean): BcgCardDocument | null {
  try {
    return createStructuredBusinessCard(details, hasLogo);
  } catch {
    return null;
  }
}

const emptyDraft = {
  details: BCG_DEFAULT_BUSINESS_DETAILS,
  logo: null as PickedImage | null,
  /** Of the open step. */
  place: 0,
};

/** Lays out a company's card from answers, so that nobody has to place anything by hand. */
export function BcgBusinessCardWizard({ choice }: { choice: WayChoiceProps }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const [draft, setDraft] = useDraft('company-card', emptyDraft);
  const { details, place } = draft;
  const logo = draft.logo && { ...draft.logo, uri: files.sourceOf(draft.logo.uri) };
  const setPlace = (next: number) => setDraft((now) => ({ ...now, place: next }));
  const [message, setMessage] = useState('');
  const hasLogo = logo !== null;
  const document = useMemo(() => buildOrNull(details, hasLogo), [details, hasLogo]);
  const step = wizardSteps[place] ?? 'identity';
  const { title, Step } = steps[step];

  function backStep() {
    setMessage('');
    if (place) setPlace(place - 1);
    else choice.onChoose('templates');
  }
  useBack(backStep);

  function advance() {
    const refusal = refusalOf(step, details);
    setMessage(refusal);
    if (!refusal) setPlace(place + 1);
  }

  async function submit() {
    const refusal = refusalOf(step, details);
    setMessage(refusal);
    if (refusal) return;
    try {
      createStructuredBusinessCard(details);
    } catch (error) {
      setMessage(errorText(error));
      return;
    }
    if (!(await createCompanyCard(studio, details, logo))) return;
    // The details stay for the next card.
    setDraft({ details, logo: null, place: 0 });
    if (draft.logo) removeDraftFiles([draft.logo]);
    choice.onChoose('templates');
  }

  return (
    <StudioPage
      key={step}
      refusal={message}
      header={place > 0 && <ScreenHeader title="Company Card Builder" onBack={backStep} />}
      footer={
        <View style={styles.navigation}>
          {place > 0 && <Button kind="quiet" label="Previous" onPress={backStep} />}
          {step === 'review' ? (
            <Button
              label="Create editable card"
              accessibilityLabel="Create company business card"
              busy={disabled}
              onPress={submit}
              style={styles.fill}
            />
          ) : (
            <Button
              label="Continue"
              accessibilityLabel="Next business card step"
              onPress={advance}
              style={styles.fill}
            />
          )}
        </View>
      }
    >
      {place === 0 && <WayChoice {...choice} />}
      <View style={styles.heading}>
        {place === 0 && <Text variant="heading">Company Card Builder</Text>}
        <Text variant="note" color="mutedText">
          Step {place + 1} of 5 — {title}
        </Text>
        <Progress place={place} />
      </View>
      <Step
        details={details}
        onChange={(part) => {
          setDraft((now) => ({ ...now, details: { ...now.details, ...part } }));
        }}
        logo={logo}
        onLogo={async (image) => {
          const kept = await keepDraftFile(image);
          setDraft((now) => ({ ...now, logo: kept }));
          if (draft.logo) removeDraftFiles([draft.logo]);
          setMessage('');
        }}
        onMessage={setMessage}
        document={document}
      />
    </StudioPage>
  );
}

function Progress({ place }: { place: number }) {
  const colors = useColors();
  return (
    <View style={styles.progress}>
      {wizardSteps.map((step, other) => (
        <View
          key={step}
          style={[
            styles.segment,
            { backgroundColor: other <= place ? colors.accent : colors.raised },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  navigation: { flexDirection: 'row', gap: 10 },
  fill: { flex: 1 },
  heading: { gap: spacing.tiny },
  progress: { flexDirection: 'row', gap: spacing.tiny, marginTop: spacing.tiny },
  segment: { flex: 1, height: 4, borderRadius: radii.round },
});
