/*
 * Leads from the answered questions to the evidence, with wording that depends on the nationality.
 * The main button opens the documents, unless the sections still waiting are all places, in which
 * case it opens the locations. A requested correction is shown above the details, and a link back
 * to the review appears only while personal details may be edited.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { countryNameOf } from '@/contract/countries';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { Journey } from '../../journey/journey';
import { goTo } from '../../journey/steps';
import { returnToProfile } from '../leaveVerification';
import { Notice, RequestedCorrection, Step } from '../pieces';
import { JourneyPage } from './JourneyPage';

/**
 * The two variants differ in wording only. Both lead to the same documents screen, so a change of
 * route doesn't belong here.
 */
const methods = {
  nigerian: {
    title: 'National Identification Number (NIN)',
    note: 'Your NIN is the applicable government identity method for Nigeria.',
    explanation:
      'When government-record verification is available, the result is attached to this Human Verification case. Your full NIN is never shown as a public profile field.',
    action: 'Review NIN evidence',
  },
  other: {
    title: 'Government identity verification',
    note: 'Orvanta will use the supported government identity method for this country.',
    explanation:
      'Availability depends on the identity-verification support configured for this jurisdiction. Orvanta will not describe an identity as government-verified unless that check has actually completed.',
    action: 'Continue to Government Evidence',
  },
};

/** Shown after the questions. Leads to the documents. */
export function SavedPage({ journey }: { journey: Journey }) {
  // Two of these describe corrections: the reason and sections are passed on to be shown, while
  // waitingSections decides where the main button leads.
  const { claims, correctionReason, correctionSections, waitingSections, personalDetailsEditable } =
    useStore(journey.store);
  // Kept by this component and not in the journey, so the explanation is closed again whenever the
  // page is mounted anew.
  const [isExplained, setExplained] = useState(false);
  // May be empty. The row then reads "Not set" and its badge shows a dash.
  const country = claims.nationalityCode;
  // The length has to be tested as well, because every() is true for an empty list, and a person
  // with nothing waiting would be sent to the locations. For example, ['residence'] gives true,
  // while an empty list, or residence together with a section that isn't a place, gives false and
  // leads to the documents.
  const needsOnlyPlaces =
    waitingSections.length > 0 &&
    waitingSections.every((section) => section === 'residence' || section === 'workplace');
  // Only the exact code 'NG' selects the Nigerian wording. Any other value, an empty one included,
  // gets the general wording.
  const method = country === 'NG' ? methods.nigerian : methods.other;
  // While only places are waiting, the text about government evidence is left out too, so that it
  // doesn't contradict the button. The method's card stays, although its action label is then
  // unused.
  return (
    <JourneyPage
      journey={journey}
      actions={
        <>
          {needsOnlyPlaces ? (
            <Button
              label="Correct your locations"
              trailingIcon="arrow-forward"
              onPress={() => router.push('/human-verification-location')}
            />
          ) : (
            <Button
              label={method.action}
              trailingIcon="arrow-forward"
              onPress={() => router.push('/human-verification-documents')}
            />
          )}
          <Button kind="link" compact label="Save and return later" onPress={returnToProfile} />
        </>
      }
    >
      <Step
        n="IDENTITY VERIFICATION · 2 OF 6"
        title="Verify Your Identity"
        body="We’ll use the identity verification method applicable to your country and check the information against relevant government records."
      />
      <RequestedCorrection reason={correctionReason} sections={correctionSections} />
      <SectionLabel>Country / Region</SectionLabel>
      <Card padded={false}>
        <ListRow
          inset
          title={countryNameOf(country) || 'Not set'}
          note="Based on the nationality you confirmed"
          leading={<Badge tone="accent" label={country || '—'} />}
        />
      </Card>
      <SectionLabel>Government Identity Method</SectionLabel>
      <Card padded={false}>
        <ListRow
          inset
          title={method.title}
          note={method.note}
          leading={<Icon name="finger-print" size={22} color="accent" />}
          trailing={
            <Icon name={isExplained ? 'chevron-up' : 'chevron-down'} size={16} color="mutedText" />
          }
          onPress={() => setExplained(!isExplained)}
        />
        {isExplained && (
          <Text variant="note" color="softText" style={styles.explanation}>
            {method.explanation}
          </Text>
        )}
      </Card>
      {!needsOnlyPlaces && (
        <Text color="softText">
          Next, provide your government identity evidence. This evidence remains part of the same
          Human Verification case and supports the authoritative review.
        </Text>
      )}
      <Notice text="Only the Orvanta server can make the final verification decision after all required evidence and checks are complete." />
      {personalDetailsEditable && (
        <View style={styles.correct}>
          <Button
            kind="link"
            compact
            label="Review or correct personal details"
            onPress={() => goTo(journey, 'review')}
          />
        </View>
      )}
    </JourneyPage>
  );
}

const styles = StyleSheet.create({
  explanation: { paddingHorizontal: spacing.medium, paddingBottom: spacing.medium },
  correct: { alignItems: 'center' },
});
