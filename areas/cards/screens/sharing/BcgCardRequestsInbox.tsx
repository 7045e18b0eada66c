/*
 * Lists requests for the person's published cards and lets each be accepted with a chosen card or
 * declined. Rows come from the store of the inbox's list, both answers go through the inbox's
 * confirm functions, and the busy state and problem come from its tasks. The chosen card stays in
 * local state until the accept button passes it on. Answered requests follow as a short history
 * without buttons.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatMoment } from '@/base/dates';
import type { BcgCardRecord, BcgCardRequest } from '@/contract/cards/records';
import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Chip } from '@/ui/Chip';
import { ListStatus } from '@/ui/ListStatus';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { CardContact } from '../../sharing/cardSharing';
import type { RequestInbox } from '../../sharing/requestInbox';

/**
 * Caps the answered history at its first 12 rows in list order; pending requests are not cut.
 */
const maxAnswered = 12;

interface InboxProps {
  inbox: RequestInbox;
  /**
   * The first card is the preselected one for each request, so the order matters.
   */
  publishedCards: readonly BcgCardRecord[];
  contacts: CardContact[];
}

/** Who asks for the person's card. */
export function BcgCardRequestsInbox({ inbox, publishedCards, contacts }: InboxProps) {
  const { list, tasks } = inbox;
  const requests = useStore(list.store, ({ rows }) => rows);
  // One busy state serves the whole inbox: while a task runs, the accept, decline and refresh
  // buttons are disabled for all requests, but the chips can still be pressed.
  const { isBusy, problem } = useTaskOf(tasks);
  // The screen around it has loaded them too, but perhaps long ago.
  useEffect(() => void list.refresh(), [list]);
  /** The card chosen for each request, by their ids. */
  const [choice, setChoice] = useState<Record<string, string>>({});
  const pending = requests.filter(({ status }) => status === 'pending');
  // Every status other than pending lands here, and the status word itself is printed in the row.
  const answered = requests.filter(({ status }) => status !== 'pending');
  // A requester who is not among the contacts is shown by the start of the account id:
  // "a1b2c3d4e5f6" becomes "Orvanta account: a1b2c3d4…".
  const nameOf = ({ requesterId }: BcgCardRequest) =>
    contacts.find(({ ovUserId }) => ovUserId === requesterId)?.name ??
    `Orvanta account: ${requesterId.slice(0, 8)}…`;

  return (
    <View style={styles.panel}>
      <Text variant="strong">Business Card Requests</Text>
      <Text variant="note" color="mutedText">
        Only you can approve requests addressed to your account. Choose the exact published card to
        share or decline. Expired and cancelled requests cannot be accepted.
      </Text>
      <ListStatus
        list={list}
        shown={pending.length}
        empty={{ icon: 'mail-open-outline', title: 'No pending Business Card requests.' }}
      />
      {pending.map((request) => {
        // Without a choice, or when the chosen card is no longer published, the first published
        // card is taken. The chips mark the card found here and not the raw choice, so what looks
        // selected is what confirmAccept gets. With no published cards this is undefined and no
        // chip is drawn.
        const card =
          publishedCards.find(({ id }) => id === choice[request.id]) ?? publishedCards[0];
        return (
          <View key={request.id} style={styles.request}>
            <Text variant="label">Request from {nameOf(request)}</Text>
            <Text variant="caption" color="mutedText">
              Expires: {formatMoment(request.expiresAt)}
            </Text>
            <Text variant="note">Select the card to share:</Text>
            <View style={styles.row}>
              {publishedCards.map(({ id, title, version }) => (
                <Chip
                  key={id}
                  label={`${title} · v${version}`}
                  selected={id === card?.id}
                  onPress={() => setChoice({ ...choice, [request.id]: id })}
                />
              ))}
            </View>
            <View style={styles.row}>
              <Button
                compact
                label="Accept and Share Card"
                disabled={isBusy}
                onPress={() => inbox.confirmAccept(request, card)}
              />
              <Button
                compact
                kind="quiet"
                label="Decline Request"
                disabled={isBusy}
                onPress={() => inbox.confirmDecline(request)}
              />
            </View>
          </View>
        );
      })}
      {answered.slice(0, maxAnswered).map((request) => (
        <Text key={request.id} variant="caption" color="mutedText">
          {request.status} · {nameOf(request)}
        </Text>
      ))}
      {problem !== '' && <Banner kind="error" message={problem} />}
      <Button
        compact
        kind="quiet"
        label="Refresh Business Card Requests"
        disabled={isBusy}
        onPress={() => void list.refresh()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.snug },
  request: { gap: spacing.small, paddingVertical: spacing.small },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
