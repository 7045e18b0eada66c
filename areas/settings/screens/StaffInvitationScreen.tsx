/*
 * Shows the staff posting whose id is in the route and sends the person's answer. The posting is
 * looked up among the same staff messages that the list of official messages uses. An answer goes
 * to the server first, then an acceptance refreshes the account, and finally the messages are read
 * again. The reloaded row carries the answer in `accepted`, which replaces the buttons with a
 * banner, so no copy of the answer is kept here.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { refreshAccount } from '@/areas/account/signIn/sessionUser';
import { inWords } from '@/base/inWords';
import type { StaffInvitationMessage } from '@/contract/staffSecurity';
import { useLeave } from '@/navigation/useLeave';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ListStatus } from '@/ui/ListStatus';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { answerStaffInvitation } from '../staff/staffSecurity';
import { useStaffMessages } from './staff/useStaffMessages';

/** A post on the staff, which the person accepts or declines. */
export function StaffInvitationScreen() {
  const leave = useLeave();
  const { messageId } = useLocalSearchParams<{ messageId?: string }>();
  const messages = useStaffMessages();
  // A message without a role counts as not found, even if its id matches: `shown` is then 0 and
  // ListStatus has its empty text to show.
  const posting = useStore(messages.store, ({ rows }) =>
    rows.find(({ id, role }) => id === messageId && role),
  );
  return (
    <Screen header={<ScreenHeader title="Staff posting" onBack={leave} />}>
      <ListStatus
        list={messages}
        shown={posting ? 1 : 0}
        empty={{ icon: 'mail-outline', title: 'This posting no longer exists.' }}
      />
      {posting && <Posting posting={posting} onAnswered={messages.refresh} />}
    </Screen>
  );
}

interface PostingProps {
  posting: StaffInvitationMessage;
  onAnswered: () => Promise<void>;
}

function Posting({ posting, onAnswered }: PostingProps) {
  // `accepted` has three states: null is unanswered, true accepted and false declined. The checks
  // below therefore compare with null, since a plain truth test would take a declined post for an
  // open one.
  const { id, body, role, accepted } = posting;
  // Remembers which button was pressed, so that only that one shows as busy while both are
  // disabled.
  const [isAccepting, setAccepting] = useState(false);
  const { isBusy, problem, run } = useTask('The answer could not be sent.');
  const answer = (isAccepted: boolean) => {
    setAccepting(isAccepted);
    void run(async () => {
      // If this throws, the steps below are skipped: the account isn't refreshed, the row stays
      // unanswered and the buttons remain for another try.
      await answerStaffInvitation(id, isAccepted);
      // If it fails, Settings read the new role.
      if (isAccepted) await refreshAccount().catch(() => {});
      // Awaited within the task, so that the task lasts until the messages have been read again
      // and the buttons don't come free in between.
      await onAnswered();
    });
  };
  return (
    <>
      <Card>
        <SectionLabel>POST</SectionLabel>
        <Text variant="heading" style={styles.role}>
          {role && inWords(role)}
        </Text>
        <Text color="softText">{body}</Text>
      </Card>
      {problem !== '' && <Banner kind="error" message={problem} />}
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
            busy={isBusy && isAccepting}
            disabled={isBusy}
            onPress={() => answer(true)}
          />
          <Button
            kind="quiet"
            label="Decline"
            busy={isBusy && !isAccepting}
            disabled={isBusy}
            onPress={() => answer(false)}
          />
        </>
      )}
    </>
  );
}

/**
 * Changes only how the role looks; its text stays as inWords returns it.
 */
const styles = StyleSheet.create({ role: { textTransform: 'capitalize' } });
