import { FlashList } from '@shopify/flash-list';
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useOnlineAccess } from '@/server/access';
import { EmptyState } from '@/ui/EmptyState';
import { ErrorState } from '@/ui/ErrorState';
import { LoadingState } from '@/ui/LoadingState';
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

export function RequestList({ session, direction }: RequestListProps) {
  const requests = useStore(session.requests.store, (state) => state[direction]);
  const answeringId = useStore(session.requests.store, (state) => state.answeringId);

  const renderCard = (request: ContactRequest) =>
    direction === 'incoming' ? (
      <IncomingCard
        request={request}
        isAnswering={request.id === answeringId}
        onAccept={() => acceptRequest(session, request)}
        onDecline={() => declineRequest(session, request)}
      />
    ) : (
      <PendingCard request={request} />
    );

  if (!requests) return <NothingKnown session={session} direction={direction} />;
  if (!requests.length) {
    return <EmptyState icon="mail-open-outline" title={emptyTitles[direction]} />;
  }
  return (
    <FlashList
      data={requests}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <View style={styles.row}>{renderCard(item)}</View>}
      contentContainerStyle={styles.list}
    />
  );
}

/** Shown until the server has answered for the first time. */
function NothingKnown({ session, direction }: RequestListProps): ReactElement {
  const isOnline = useOnlineAccess();
  const hasFailed = useStore(session.requests.store, (state) => state.hasFailed[direction]);
  if (!isOnline) {
    return (
      <EmptyState
        icon="cloud-offline-outline"
        title="You are offline"
        note="Requests show as soon as you are connected again."
      />
    );
  }
  if (!hasFailed) return <LoadingState label="Loading requests" />;
  return (
    <ErrorState
      title="Requests could not be loaded."
      note="Check your connection and try again."
      onRetry={session.requests.refresh}
    />
  );
}

const styles = StyleSheet.create({
  list: { paddingTop: 14, paddingBottom: spacing.large },
  row: { paddingHorizontal: spacing.gutter, paddingBottom: spacing.snug },
});
