/*
 * Offers two ways to send a business card, plus a sheet for choosing who gets it. Both buttons
 * call sendBusinessCard with their mode; the recipient, the notice, the picker's visibility and
 * the mode for the picker all live in the cardSending slice, so the sending code and this screen
 * work on the same state. Choosing someone in the sheet sends at once, with the mode read from the
 * slice.
 */
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { EmptyState } from '@/ui/EmptyState';
import { ListRow } from '@/ui/ListRow';
import { SearchField } from '@/ui/SearchField';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { clientBook } from '../book/clientBook';
import {
  type BrovikCardRecipient,
  cardRecipients,
  cardSending,
  findRecipients,
  sendBusinessCard,
  sendBusinessCardToRecipientNow,
} from '../handshakes/sendCard';

/** Sends the business's card to people who use Orvanta. */
export function CardActions() {
  const workspace = useWorkspace();
  // The whole slice is selected, so each change to it draws this again. recipientSendMode matters
  // only to the picker: it tells sendBusinessCardToRecipientNow which way the chosen person is to
  // get the card, as the rows themselves know nothing of the two modes.
  const { recipient, recipientPickerVisible, recipientSendMode, notice } = useSlice(
    cardSending,
    (now) => now,
  );
  // One task serves both buttons and the picker. While any of these sends runs, the first button
  // shows as busy and the second is disabled, even if the second one or the picker started it.
  const sending = useTask('The card could not be sent.');
  return (
    <>
      <ButtonRow>
        <Button
          compact
          kind="quiet"
          label="Send Card"
          busy={sending.isBusy}
          onPress={() => sending.run(() => sendBusinessCard(workspace, 'direct'))}
        />
        <Button
          compact
          kind="quiet"
          label="Send via Orvanta Chat"
          disabled={sending.isBusy}
          onPress={() => sending.run(() => sendBusinessCard(workspace, 'chat'))}
        />
      </ButtonRow>
      {notice !== '' && (
        <Text variant="note" accessibilityLiveRegion="polite">
          {notice}
        </Text>
      )}
      {recipient && (
        <View style={styles.recipient}>
          <Text variant="note" color="mutedText" style={styles.fill}>
            The next card goes to {recipient.name}.
          </Text>
          <Button
            compact
            kind="link"
            label="Change recipient"
            onPress={() => cardSending.change(workspace, { recipient: null, notice: '' })}
          />
        </View>
      )}
      <Sheet
        visible={recipientPickerVisible}
        title="Select Business Card Recipient"
        scrolls={false}
        padded={false}
        onClose={() => cardSending.change(workspace, { recipientPickerVisible: false })}
      >
        <Recipients
          onChoose={(chosen) =>
            sending.run(() => sendBusinessCardToRecipientNow(workspace, chosen, recipientSendMode))
          }
        />
      </Sheet>
    </>
  );
}

/**
 * Holds the search text in its own state, so typing redraws this list and not the buttons around
 * the sheet. It only reports the person tapped; the sending stays with the parent, which has the
 * task and the mode.
 */
function Recipients({ onChoose }: { onChoose: (recipient: BrovikCardRecipient) => void }) {
  const workspace = useWorkspace();
  // Drawn again when either list has loaded.
  useSlice(cardSending, (now) => now.recipientPhoneContacts);
  // The results of both useSlice calls go unused because cardRecipients takes the workspace and
  // not these values. Without the calls, a list that arrives while the sheet is open would not by
  // itself cause a redraw.
  useSlice(clientBook, (now) => now.clients);
  const [search, setSearch] = useState('');
  // Worked out afresh on each render from the full list and the search text. The rows are keyed by
  // uid, so a person must not appear twice in the result.
  const found = findRecipients(cardRecipients(workspace), search);
  return (
    <FlatList
      data={found}
      keyExtractor={({ uid }) => uid}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponentStyle={styles.header}
      ListHeaderComponent={
        <>
          <Text variant="note" color="mutedText">
            Your Orvanta contacts appear here automatically. Tap a contact to send the Business Card
            immediately.
          </Text>
          <SearchField
            value={search}
            onChangeText={setSearch}
            placeholder="Search your contacts by name, phone, email, or Orvanta ID"
          />
        </>
      }
      ListEmptyComponent={
        <EmptyState
          icon="people-outline"
          title="No matching Orvanta contact found."
          note="This Business Card can only be sent to people already in your Orvanta contact list."
        />
      }
      renderItem={({ item, index }) => (
        <ListRow
          separator={index > 0}
          title={item.name}
          note={groupNumber(item.phone) || 'Tap this user to send Business Card now'}
          leading={<Avatar name={item.name} uri={item.avatar} seed={item.uid} size={40} />}
          onPress={() => onChoose(item)}
        />
      )}
      contentContainerStyle={styles.list}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  recipient: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  header: { gap: spacing.snug, paddingHorizontal: spacing.gutter, paddingBottom: spacing.small },
  list: { paddingBottom: spacing.large },
});
