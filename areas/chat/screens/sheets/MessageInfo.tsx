/*
 * Shows, for one group message, how far it has got with each recipient. The receipts are loaded
 * through getGroupMessageInfo into a list, whose status is displayed above the rows and also
 * covers the empty case. Each receipt is then drawn with the person, a state word and the times
 * that are known.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { getGroupMessageInfo } from '@/areas/groups/groupService';
import type { GroupMessageReceipt } from '@/areas/groups/records';
import type { ChatMessage } from '@/areas/messages/records';
import { Page } from '@/areas/people/screens/Page';
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { formatMoment } from '@/base/dates';
import { useList } from '@/store/useList';
import { Card } from '@/ui/Card';
import { ListStatus } from '@/ui/ListStatus';
import { ownDirection, Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';

interface MessageInfoProps {
  message: ChatMessage;
  onClose: () => void;
}

/** Who of a group has received and read an own message. */
export function MessageInfo({ message, onClose }: MessageInfoProps) {
  const list = useList<GroupMessageReceipt>({
    failure: 'Could not load Group delivery information.',
    // Prefers supabaseId and falls back to the message's own id when that is missing or empty.
    load: () => getGroupMessageInfo(message.supabaseId || message.id),
  });
  const receipts = useStore(list.store, ({ rows }) => rows);

  return (
    <Page title="Message Info" onBack={onClose}>
      <Card>
        <Text variant="overline" color="mutedText">
          GROUP DELIVERY
        </Text>
        <Text variant="note" color="softText">
          Receipt metadata is retained for delivery governance even after transient server message
          content expires.
        </Text>
      </Card>
      <ListStatus
        list={list}
        empty={{
          icon: 'checkmark-done-outline',
          title: 'No recipient receipts are available for this message.',
        }}
      />
      {receipts.map((receipt) => (
        <Receipt key={receipt.recipient_user_id || receipt.message_id} {...receipt} />
      ))}
    </Page>
  );
}

/**
 * The name has a substitute both for the avatar and for the text, as a receipt may come without
 * one.
 */
function Receipt(receipt: GroupMessageReceipt) {
  const { recipient_display_name, recipient_photo_url, delivered_at, read_at } = receipt;
  // The furthest step wins, and reading is tested first. A receipt with read_at but no
  // delivered_at is shown as READ, with a line for the reading and none for the delivery; with
  // neither time it is SENT and has no lines.
  const state = read_at ? 'READ' : delivered_at ? 'DELIVERED' : 'SENT';
  return (
    <View style={styles.receipt}>
      <PersonAvatar
        name={recipient_display_name || 'Member'}
        uid={receipt.recipient_user_id}
        avatar={recipient_photo_url ?? undefined}
        size={42}
      />
      <View style={styles.person}>
        <Text variant="strong" numberOfLines={1} style={ownDirection}>
          {recipient_display_name || 'Orvanta Member'}
        </Text>
        <Text variant="overline" color={read_at ? 'success' : 'mutedText'}>
          {state}
        </Text>
        {delivered_at && (
          <Text variant="caption" color="mutedText">
            Delivered {formatMoment(delivered_at)}
          </Text>
        )}
        {read_at && (
          <Text variant="caption" color="mutedText">
            Read {formatMoment(read_at)}
          </Text>
        )}
      </View>
    </View>
  );
}

/**
 * The text column takes the width left beside the avatar and may shrink below its content, so a
 * long name is cut to one line instead of widening the row.
 */
const styles = StyleSheet.create({
  receipt: { flexDirection: 'row', gap: spacing.snug },
  person: { flex: 1, minWidth: 0 },
});
