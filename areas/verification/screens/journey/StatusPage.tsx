/*
 * Tells the person where their case stands. The case is first turned into an optional grace
 * period, and the two together give the icon and title; the same facts then select the explanation
 * and the buttons. A grace period takes precedence over the case's status throughout, except in
 * the last notice, which puts the raw status into words. Nothing is loaded here: refreshing only
 * changes a counter in the journey's store.
 */
import { router } from 'expo-router';
import { useStore } from 'zustand';

import { dateFormat } from '@/base/dates';
import { inWords } from '@/base/inWords';
import type { HumanVerificationCase } from '@/contract/verification/records';
import { Button } from '@/ui/Button';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { Text } from '@/ui/Text';
import { getPopGraceDisplay, type PopGraceDisplay } from '../../journey/graceDisplay';
import type { Journey } from '../../journey/journey';
import { returnToProfile } from '../leaveVerification';
import { Notice, Step } from '../pieces';
import { JourneyPage } from './JourneyPage';

interface Outcome {
  icon: IconName;
  title: string;
}

/**
 * The order of the tests matters. With a grace period, the title speaks of temporary access
 * whatever the status is, so the person isn't told only that the case is under review.
 */
function outcomeOf({ status }: HumanVerificationCase, grace: PopGraceDisplay | null): Outcome {
  if (grace) {
    // The title names the full length of the period if it is known, otherwise the days that are
    // left. With 30 original days and 12 remaining it says 30, while describeGrace says 12.
    const days = grace.originalDays ?? grace.remainingDays;
    return { icon: 'time-outline', title: `Temporary Access Approved — ${days} Days` };
  }
  // Tests the prefix, so every status that begins this way counts as verified.
  if (status.startsWith('verified_')) {
    return { icon: 'shield-checkmark', title: 'Your identity is verified.' };
  }
  // Any status not recognized above, including one added later, reads as under review.
  return status === 'rejected'
    ? { icon: 'hourglass-outline', title: 'We could not verify your identity.' }
    : { icon: 'hourglass-outline', title: 'Your verification is under review.' };
}

/** 5 March 2026 */
const formatEnd = dateFormat({ day: 'numeric', month: 'long', year: 'numeric' }, 'en-GB');

/**
 * Only exactly 1 takes the singular, so 0 gives "0 days". One remaining day gives, for example, "1
 * day left in your approved grace period. Ends on 5 March 2026."
 */
function describeGrace({ remainingDays, expiresAt }: PopGraceDisplay): string {
  const days = `${remainingDays} ${remainingDays === 1 ? 'day' : 'days'}`;
  return `${days} left in your approved grace period. Ends on ${formatEnd(expiresAt)}.`;
}

/** For cases that are under review or decided. */
export function StatusPage({ journey }: { journey: Journey }) {
  const { case: current, correctionReason: reason } = useStore(journey.store);
  // Without a case there is nothing to report, and the shared layout is left out as well.
  if (!current) return null;
  const grace = getPopGraceDisplay(current);
  const { icon, title } = outcomeOf(current, grace);
  // These tests repeat the ones in outcomeOf and must change together with them, or the title and
  // the text below it could disagree.
  const isVerified = current.status.startsWith('verified_');
  const isRejected = current.status === 'rejected';
  // Matters only in the last branch of the text, which verified cases reach too. It keeps the
  // sentence about closed registration away from them.
  const isUnderReview = !isVerified && !isRejected;
  // Counts up from the latest state, so quick repeated taps each change the value. The effect
  // depends on whoever watches refreshCount.
  const refresh = () =>
    journey.store.setState(({ refreshCount }) => ({ refreshCount: refreshCount + 1 }));
  return (
    <JourneyPage
      journey={journey}
      actions={
        <>
          {(isVerified || grace) && (
            <Button
              label="Create My Business"
              trailingIcon="arrow-forward"
              onPress={() => router.push('/kelbo-create-business')}
            />
          )}
          <Button
            kind="quiet"
            label={
              grace ? 'Refresh PoP and verification status' : 'Check for correction instructions'
            }
            onPress={refresh}
          />
          <Button kind="link" compact label="Return to Profile" onPress={returnToProfile} />
        </>
      }
    >
      <IconTile icon={icon} size={64} round />
      <Step n={`CASE ${current.case_number}`} title={title} />
      {grace ? (
        <>
          <Text color="softText">
            Your submitted Human Verification evidence has been reviewed for temporary access.
            Orvanta has approved a Dezev ir Edad (PoP) grace period so you can use the services
            permitted under PoP while your full identity verification is completed.
          </Text>
          <Notice icon="calendar-outline" text={describeGrace(grace)} />
          <Text color="softText">
            Your identity is NOT yet fully verified. If Ridaviv Ozozaz asks for more documents or
            corrections, follow those instructions promptly. If full verification is still
            incomplete when your grace period ends, access that depends on PoP may be restricted
            unless Orvanta extends the period.
          </Text>
        </>
      ) : isRejected ? (
        <>
          {reason !== '' && (
            <Notice icon="alert-circle-outline" text={`Ridaviv Ozozaz wrote: ${reason}`} />
          )}
          <Text color="softText">
            You can go on using Orvanta, but not what needs a verified identity. Your evidence stays
            attached to this case. If Ridaviv Ozozaz opens it again, a notification tells you, and
            this page shows what to correct.
          </Text>
        </>
      ) : (
        <Text color="softText">
          {isUnderReview && 'Registration is closed while this case is being processed. '}
          Your saved evidence remains attached to this case and cannot be replaced unless Orvanta
          requests more information.
        </Text>
      )}
      <Notice text={`Human Verification status: ${inWords(current.status)}`} />
    </JourneyPage>
  );
}
