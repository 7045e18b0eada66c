import { StyleSheet, View } from 'react-native';

import { useTaskOf } from '@/store/useTask';
import { LoadedList } from '@/ui/LoadedList';
import { spacing } from '@/ui/theme';
import type { ContactRequest } from '../../contacts/requests/contactRequests';
import type { ContactsSession } from '../contactsSession';
import { acceptRequest, declineRequest } from './answering';
import { IncomingCard, PendingCard } from './RequestCards';

interface RequestListProps {
  session: ContactsSession;
  direction: 'incoming' | 'outgoing';
}

const emptyTitles = { incoming: 'No incoming requests', outgoing: 'No pending requests' };

export const RequestList = ({ session, direction }: RequestListProps) => (
  <LoadedList
    list={session.requests[direction]}
    empty={{ icon: 'mail-open-outline', title: emptyTitles[direction] }}
  >
    {(request) => (
      <View style={styles.row}>
        {direction === 'incoming' ? (
          <Incoming session={session} request={request} />
        ) : (
          <PendingCard request={request} />
        )}
      </View>
    )}
  </LoadedList>
);

function Incoming({ session, request }: { session: ContactsSession; request: ContactRequest }) {
  const { isBusy } = useTaskOf(session.tasks, request.id);
  return (
    <IncomingCard
      request={request}
      isAnswering={isBusy}
      onAccept={() => acceptRequest(session, request)}
      onDecline={() => declineRequest(session, request)}
    />
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: spacing.gutter, paddingTop: spacing.snug },
});
