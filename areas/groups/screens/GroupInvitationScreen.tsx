import { useLocalSearchParams, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { useLeave } from '@/navigation/useLeave';
import { reasonOf } from '@/server/requestErrors';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { EmptyState } from '@/ui/EmptyState';
import { LoadingState } from '@/ui/LoadingState';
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
  const router = useRouter();
  const params = useLocalSearchParams<{ invitationId?: string }>();
  const id = params.invitationId?.trim() ?? '';
  const invitation = useInvitation(id);
  const { isBusy, run } = useTask('Unable to respond to invitation', {
    onFailure: alertFailure,
  });

  const leave = useLeave();

  const decide = (accept: boolean) =>
    run(async () => {
      await respondToGroupInvitation(id, accept);
      dismissInvitationNotice(id).catch((error) => {
        console.warn('[Groups] notification could not be dismissed', error);
      });
      if (accept) {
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
      {invitation === undefined && <LoadingState label="Loading the invitation" />}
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

/** Undefined while it loads; null where there is none for this person. */
function useInvitation(id: string): GroupInvitation | null | undefined {
  const [loaded, setLoaded] = useState<{ id: string; invitation: GroupInvitation | null }>();
  useEffect(() => {
    let isCurrent = true;
    const load = async () => {
      if (!id) throw new Error('Group invitation is missing');
      return getMyGroupInvitation(id);
    };
    load()
      .catch((error) => {
        brovikAlertAlert('Group invitation', reasonOf(error) || 'Unable to load this invitation');
        return null;
      })
      .then((invitation) => {
        if (isCurrent) setLoaded({ id, invitation });
      });
    return () => {
      isCurrent = false;
    };
  }, [id]);
  return loaded?.id === id ? loaded.invitation : undefined;
}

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
