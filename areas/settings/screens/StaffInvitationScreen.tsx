import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import { refreshAccount } from '@/areas/account/signIn/sessionUser';
import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';
import type { StaffInvitationMessage } from '@/contract/staffSecurity';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { answerStaffInvitation } from '../staff/staffSecurity';
import { Messages, useLeave } from './staff/Messages';

/** A post on the staff, which the person accepts or declines. */
export function StaffInvitationScreen() {
  const leave = useLeave();
  const { messageId } = useLocalSearchParams<{ messageId?: string }>();
  return (
    <Screen header={<ScreenHeader title="Staff posting" onBack={leave} />}>
      <Messages>
        {(messages, reload) => {
          const posting = messages.find(({ id, role }) => id === messageId && role);
          if (posting) return <Posting posting={posting} onAnswered={reload} />;
          return <EmptyState icon="mail-outline" title="This posting no longer exists." />;
        }}
      </Messages>
    </Screen>
  );
}

interface PostingProps {
  posting: StaffInvitationMessage;
  onAnswered: () => void;
}

function Posting({ posting, onAnswered }: PostingProps) {
  const { id, body, role, accepted } = posting;
  const [sent, setSent] = useState<boolean | null>(null);
  const [error, setError] = useState('');
  const answer = async (isAccepted: boolean) => {
    setSent(isAccepted);
    setError('');
    try {
      await answerStaffInvitation(id, isAccepted);
      // If it fails, Settings read the new role.
      if (isAccepted) await refreshAccount().catch(() => {});
      onAnswered();
    } catch (failure) {
      setError(sanitizeUserFacingError(failure, 'The answer could not be sent.'));
      setSent(null);
    }
  };
  return (
    <>
      <Card>
        <SectionLabel>POST</SectionLabel>
        <Text variant="heading" style={styles.role}>
          {role?.replaceAll('_', ' ')}
        </Text>
        <Text color="softText">{body}</Text>
      </Card>
      {error !== '' && <Banner kind="error" message={error} />}
      {accepted !== null && (
        <Banner
          kind={accepted ? 'success' : 'info'}
          message={accepted ? 'You have accepted this post.' : 'You have declined this post.'}
        />
      )}
      {accepted === null && (
        <>
          <Button
            label="Accept"
            busy={sent === true}
            disabled={sent === false}
            onPress={() => void answer(true)}
          />
          <Button
            kind="quiet"
            label="Decline"
            busy={sent === false}
            disabled={sent === true}
            onPress={() => void answer(false)}
          />
        </>
      )}
    </>
  );
}

const styles = StyleSheet.create({ role: { textTransform: 'capitalize' } });
