/*
 * Shows one group invitation and lets the person join or decline. The id from the route selects
 * the invitation, which is loaded on mount and then drawn as a card with the answer buttons.
 * Loading and answering are separate tasks, so a failed load appears in the page with a retry,
 * while a failed answer appears as an alert. After a successful answer, an alert leads on to the
 * chats or back.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { useLeave } from '@/navigation/useLeave';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { EmptyState } from '@/ui/EmptyState';
import { RecordStatus } from '@/ui/RecordStatus';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { getMyGroupInvitation, respondToGroupInvitation } from '../groupService';
import { dismissInvitationNotice } from '../invitations/invitationNotice';
import { stateOfInvitation } from '../invitations/state';
import type { GroupInvitation } from '../records';
import { InvitationCard } from './invitation/InvitationCard';

export function GroupInvitationScreen() {
  const params = useLocalSearchParams<{ invitationId?: string }>();
  const id = params.invitationId?.trim() ?? '';
  // The key remounts the component for another id. Without it the old invitation would stay,
  // because the loading effect runs only on mount.
  return <Invitation key={id} id={id} />;
}

function Invitation({ id }: { id: string }) {
  const router = useRouter();
  // Undefined means not loaded yet, null means that no invitation was found.
  const [invitation, setInvitation] = useState<GroupInvitation | null>();
  const loading = useTask('Unable to load this invitation');
  const load = () =>
    loading.run(async (isCurrent) => {
      // Without an id the server isn't asked, and null leads to the empty state below.
      const found = id ? await getMyGroupInvitation(id) : null;
      // Asked after the wait, so a load that is no longer the current one can't overwrite the
      // state.
      if (isCurrent()) setInvitation(found);
    });
  // An effect event, so the effect can keep its empty dependency list. A retry calls `load`
  // directly and doesn't repeat the alert about a missing id.
  const start = useEffectEvent(() => {
    if (!id) brovikAlertAlert('Group invitation', 'Group invitation is missing');
    return load();
  });
  // `void` drops the promise, since React expects an effect to return a cleanup function or
  // nothing.
  useEffect(() => void start(), []);
  const { isBusy, run } = useTask('Unable to respond to invitation', {
    onFailure: alertFailure,
  });

  const leave = useLeave();

  const decide = (accept: boolean) =>
    run(async () => {
      // If this rejects, nothing below runs: the notice stays and no success is announced.
      await respondToGroupInvitation(id, accept);
      // Not awaited and with its own catch, because the answer has already been accepted. A
      // failure here is only logged and doesn't turn the answer into an error.
      dismissInvitationNotice(id).catch((error) => {
        console.warn('[Groups] notification could not be dismissed', error);
      });
      if (accept) {
        // Replaces this screen, so going back doesn't return to an invitation that is already
        // answered.
        const openChats = () => router.replace('/(tabs)/messages');
        const buttons = [{ text: 'Open Chats', onPress: openChats }];
        brovikAlertAlert('Joined group', 'You have joined the group.', buttons);
      } else {
        const buttons = [{ text: 'OK', onPress: leave }];
        brovikAlertAlert('Invitation declined', 'The group invitation was declined.', buttons);
      }
    });

  return (
    <Screen header={<ScreenHeader title="Group invitation" onBack={leave} />}>
      {invitation === undefined && (
        <RecordStatus problem={loading.problem} onRetry={() => void load()} />
      )}
      {invitation === null && (
        <EmptyState
          icon="mail-unread-outline"
          title="This invitation is unavailable or no longer belongs to this account."
        />
      )}
      {invitation && (
        <InvitationCard invitation={invitation}>
          <Answer invitation={invitation} deciding={isBusy} onDecide={decide} />
        </InvitationCard>
      )}
    </Screen>
  );
}

/**
 * Searches for the code anywhere in the reason, so text around it does no harm. Any other reason
 * is shown unchanged.
 */
function alertFailure(reason: string): void {
  if (reason.includes('ORVANTA_GROUP_UPGRADE_REQUIRED')) {
    brovikAlertAlert(
      'Orvanta update required',
      'This group uses the current secure group-chat system. Update Orvanta to the latest version, reopen it, then return to this invitation to join.',
    );
  } else {
    brovikAlertAlert('Group invitation', reason);
  }
}

interface AnswerProps {
  invitation: GroupInvitation;
  deciding: boolean;
  onDecide: (accept: boolean) => Promise<unknown>;
}

/** The two buttons, or why there is nothing left to decide. */
function Answer({ invitation, deciding, onDecide }: AnswerProps) {
  const colors = useColors();
  const state = stateOfInvitation(invitation);
  if (state) {
    return (
      <View style={[styles.state, { backgroundColor: colors.raised }]}>
        <Text variant="strong">{state.title}</Text>
        <Text variant="note" color="softText">
          {state.text}
        </Text>
      </View>
    );
  }
  return (
    <ButtonRow>
      <Button
        kind="danger"
        label="DECLINE"
        disabled={deciding}
        onPress={() => void onDecide(false)}
      />
      <Button
        label="JOIN GROUP"
        busy={deciding}
        busyLabel="PLEASE WAIT…"
        onPress={() => void onDecide(true)}
      />
    </ButtonRow>
  );
}

const styles = StyleSheet.create({
  state: { gap: spacing.tiny, padding: spacing.medium, borderRadius: radii.medium },
});
