/*
 * Lets somebody answer an invitation to confirm a claim from another person's professional story.
 * The invitation id comes from the route, and the invitation is loaded once when the page mounts.
 * Depending on the result, the page shows the loading status, a note that the invitation is
 * unavailable, or the claim with its possible answers. A chosen answer is sent under the same id,
 * and leaving follows from the confirmation alert.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { inTitle } from '@/base/inWords';
import type { Decision } from '@/contract/biography/records';
import { useLeave } from '@/navigation/useLeave';
import { useTask } from '@/store/useTask';
import { Card } from '@/ui/Card';
import { translucent } from '@/ui/colors';
import { EmptyState } from '@/ui/EmptyState';
import { Icon, type IconName } from '@/ui/Icon';
import { RecordStatus } from '@/ui/RecordStatus';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, radii, sizes, spacing, useColors } from '@/ui/theme';
import {
  loadMirelAttestation,
  type MirelAttestationInvitation,
  respondMirelAttestation,
} from '../service';

/**
 * Given only to the answering task. The loading task goes without it, as its problem is shown in
 * the page beside a retry.
 */
const alert = { alertTitle: 'Mirel' };

/** Opened from the notification: somebody asks whether a part of their story is true. */
export function Attestation() {
  const { invitationId = '' } = useLocalSearchParams<{ invitationId?: string }>();
  // The key remounts the page for another invitation, so neither the loaded claim nor a running
  // task carries over from the previous one.
  return <Invitation key={invitationId} id={invitationId} />;
}

function Invitation({ id }: { id: string }) {
  // Undefined means not loaded yet, or failed, and shows the status with its retry. Null, or an
  // invitation without a claim, shows the unavailable note. The two must stay distinct, or the
  // note would appear while loading.
  const [invitation, setInvitation] = useState<MirelAttestationInvitation | null>();
  const loading = useTask('This invitation could not be loaded.');
  const leave = useLeave();
  const load = () =>
    loading.run(async (isCurrent) => {
      const loaded = await loadMirelAttestation(id);
      // A load that is no longer the current one must not overwrite what a later one has set.
      if (isCurrent()) setInvitation(loaded);
    });
  // The effect event lets the effect call load without naming it as a dependency. Load is a new
  // function on each render, so as a dependency it would start the request again and again.
  const start = useEffectEvent(load);
  useEffect(() => void start(), []);

  return (
    <Screen header={<ScreenHeader title="Professional Attestation" onBack={leave} />}>
      {invitation?.claim ? (
        <Question id={id} invitation={invitation} />
      ) : invitation === undefined ? (
        <RecordStatus problem={loading.problem} onRetry={() => void load()} />
      ) : (
        <EmptyState icon="mail-open-outline" title="This attestation invitation is unavailable." />
      )}
    </Screen>
  );
}

/**
 * Shown in this order. The color is a palette key, used for the icon and, at 12 percent opacity,
 * for the background of the button.
 */
const answers: { decision: Decision; label: string; color: keyof Colors; icon: IconName }[] = [
  { decision: 'yes', label: 'Yes, I know this', color: 'success', icon: 'checkmark-circle' },
  {
    decision: 'cannot_confirm',
    label: 'I can’t confirm this',
    color: 'warning',
    icon: 'alert-circle-outline',
  },
  {
    decision: 'dont_know',
    label: 'I don’t know',
    color: 'mutedText',
    icon: 'help-circle-outline',
  },
];

interface QuestionProps {
  /**
   * The id from the route, under which the decision is sent back.
   */
  id: string;
  invitation: MirelAttestationInvitation;
}

/**
 * Two things are called invitation here: the loaded record, and the part inside it that holds the
 * relationship. Only the inner one is in scope below.
 */
function Question({ id, invitation: { owner, claim, invitation } }: QuestionProps) {
  const colors = useColors();
  const leave = useLeave();
  const answering = useTask('Your answer could not be recorded. Try again.', alert);
  // The fallbacks use || and not ??, so an empty name or relationship is replaced as well as a
  // missing one.
  const name = owner?.display_name || 'This Orvanta user';
  const relationship = invitation?.relationship_context || 'professional associate';

  // The alert comes only after the request has succeeded; an error skips it and is handled by the
  // task. The page closes when Done is pressed, not by itself. While the task is busy all three
  // buttons are disabled, so a second decision cannot overlap the first.
  const respond = (decision: Decision) =>
    answering.run(async () => {
      await respondMirelAttestation(id, decision);
      brovikAlertAlert(
        'Response recorded',
        'Your response is now part of this claim’s attestation history.',
        [{ text: 'Done', onPress: leave }],
      );
    });

  return (
    <>
      <View style={styles.asker}>
        <Icon name="person-circle-outline" size={32} color="accent" />
        <Text style={styles.words}>
          {name} has invited you to confirm part of their professional story.
        </Text>
      </View>
      <Card style={styles.card}>
        <SectionLabel>Claim</SectionLabel>
        <Text variant="heading">{claim?.statement}</Text>
        <Text variant="note" color="mutedText">
          {claim?.attestation_progress} confirmations
        </Text>
      </Card>
      <View style={styles.card}>
        <Text variant="strong">Do you personally know this to be true?</Text>
        <Text variant="note" color="mutedText">
          Please only confirm if you genuinely know this information.
        </Text>
      </View>
      <View style={styles.answers}>
        {answers.map(({ decision, label, color, icon }) => (
          <Touchable
            key={decision}
            disabled={answering.isBusy}
            onPress={() => void respond(decision)}
            style={[
              styles.answer,
              { backgroundColor: translucent(colors[color], 0.12) },
              decision === 'yes' && { borderWidth: 1, borderColor: colors.success },
              answering.isBusy && styles.waiting,
            ]}
          >
            <Icon name={icon} size={20} color={color} />
            <Text variant="strong">{label}</Text>
          </Touchable>
        ))}
      </View>
      <Card style={styles.card}>
        <SectionLabel>Your relationship to {name}</SectionLabel>
        <Text>{inTitle(relationship)}</Text>
      </Card>
      <Text variant="note" color="mutedText">
        Your response is a community attestation. It is not documentary or institutional
        verification.
      </Text>
    </>
  );
}

const styles = StyleSheet.create({
  asker: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
  card: { gap: spacing.tiny },
  answers: { gap: 10 },
  answer: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
    minHeight: sizes.button,
    borderRadius: radii.medium,
  },
  waiting: { opacity: 0.5 },
});
