/*
 * Shows the session's pending requests in one direction, with cards that can be answered for
 * incoming ones and plain cards for outgoing ones. Answers run as session tasks under the
 * request's id, and the same id is used here to find out whether a card is busy.
 */
import { StyleSheet, View } from 'react-native';

import { useTaskOf } from '@/store/useTask';
import { LoadedList } from '@/ui/LoadedList';
import { spacing } from '@/ui/theme';
import type { ContactRequest } from '../../contacts/requests/contactRequests';
import type { ContactsSession } from '../contactsSession';
import type { ContactSections } from '../detail/contactSections';
import { acceptRequest, declineRequest } from './answering';
import { IncomingCard, PendingCard } from './RequestCards';

interface RequestListProps {
  session: ContactsSession;
  direction: 'incoming' | 'outgoing';
  sections: ContactSections;
}

/**
 * Has the same keys as the lists in `session.requests`, so one `direction` picks the list, its
 * empty title and the kind of card.
 */
const emptyTitles = { incoming: 'No incoming requests', outgoing: 'No pending requests' };

export const RequestList = ({ session, direction, sections }: RequestListProps) => (
  <LoadedList
    list={session.requests[direction]}
    empty={{ icon: 'mail-open-outline', title: emptyTitles[direction] }}
  >
    {(request) => (
      <View style={styles.row}>
        {direction === 'incoming' ? (
          <Incoming session={session} request={request} sections={sections} />
        ) : (
          <PendingCard request={request} />
        )}
      </View>
    )}
  </LoadedList>
);

interface IncomingProps extends Omit<RequestListProps, 'direction'> {
  request: ContactRequest;
}

/**
 * A component of its own because each request needs its own `useTaskOf`, and a hook can't be
 * called in the list's render callback. The key on the biography gives it fresh state if another
 * request takes its place.
 */
function Incoming({ session, request, sections }: IncomingProps) {
  const { isBusy } = useTaskOf(session.tasks, request.id);
  return (
    <IncomingCard
      request={request}
      isAnswering={isBusy}
      onAccept={() => acceptRequest(session, request)}
      onDecline={() => declineRequest(session, request)}
    >
      <sections.RequesterBiography key={request.id} request={request} />
    </IncomingCard>
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: spacing.gutter, paddingTop: spacing.snug },
});
