/*
 * Handles sharing between contacts inside the app, in both directions. The upper panel offers the
 * selected published card to each contact, with the actual work behind confirmGrant and
 * confirmWithdrawal. The lower one lists cards received from contacts, through a list that it
 * creates for itself and reopens when the contacts change. Both panels read the contacts from the
 * same sharing store, so a change there reaches the two of them.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { BcgCardRecord } from '@/contract/cards/records';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ListStatus } from '@/ui/ListStatus';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { CardSharing } from '../../sharing/cardSharing';
import { confirmGrant, confirmWithdrawal } from '../../sharing/grants';
import { type BcgReceivedCard, createReceivedCards } from '../../sharing/receivedCards';
import { ReceivedFace } from '../received/ReceivedFace';

interface InternalCardsProps {
  sharing: CardSharing;
  /** The published card that is chosen on the screen. */
  selected: BcgCardRecord | undefined;
}

/** Cards that stay inside the app: the person's for contacts, and theirs for the person. */
export function BcgInternalCards({ sharing, selected }: InternalCardsProps) {
  // Selecting just the contacts keeps this component from drawing again when other parts of the
  // sharing store change, such as the side or the confirmation.
  const contacts = useStore(sharing.store, (state) => state.contacts);
  const { isBusy } = useTaskOf(sharing.tasks);
  // Share and Revoke stand side by side for each contact because nothing here reads which access
  // was granted before. Without a selected card the contacts are hidden, and a note asks for a
  // published card first.
  return (
    <>
      <View style={styles.panel}>
        <Text variant="strong">Internal Orvanta Card Sharing</Text>
        <Text variant="note" color="mutedText">
          Choose an existing accepted Orvanta contact. Granting a published card does not send a
          contact request or establish a new relationship.
        </Text>
        {!selected && <Text variant="note">Publish a card first to share it internally.</Text>}
        {selected &&
          contacts.map((contact) => (
            <View key={contact.ovUserId} style={styles.person}>
              <Text variant="label" numberOfLines={1} style={styles.name}>
                {contact.name}
              </Text>
              <Button
                compact
                kind="quiet"
                label="Share"
                accessibilityLabel={`Share card internally with ${contact.name}`}
                disabled={isBusy}
                onPress={() => confirmGrant(sharing, selected, contact)}
              />
              <Button
                compact
                kind="link"
                label="Revoke"
                accessibilityLabel={`Revoke card access for ${contact.name}`}
                disabled={isBusy}
                onPress={() => confirmWithdrawal(sharing, selected, contact)}
              />
            </View>
          ))}
        {contacts.length === 0 && (
          <Text variant="note">No locally saved, resolved Orvanta contacts are available.</Text>
        )}
      </View>
      <ReceivedCardList sharing={sharing} />
    </>
  );
}

function ReceivedCardList({ sharing }: { sharing: CardSharing }) {
  // The initializer runs once per mount, so the list and its rows survive later renders. Contacts
  // are passed as a function that reads the store when it is called; an array would stay as it was
  // at mount.
  const [cards] = useState(() =>
    createReceivedCards(sharing.owner, () => sharing.store.getState().contacts),
  );
  // It has to be the same object on each render, as the effect below depends on it and would
  // otherwise reopen the list every time.
  const { list } = cards;
  const { rows, status } = useStore(list.store);
  // These contacts are not drawn. They are a dependency of the effect below, so a new array from
  // the store reopens the list, and what list.open returns serves React as the cleanup.
  const contacts = useStore(sharing.store, (state) => state.contacts);
  // Other contacts may share other cards.
  useEffect(() => list.open(), [list, contacts]);
  // Rows are keyed by the person's ovUserId and ignored by the same id, so the list must hold at
  // most one card for each person.
  return (
    <View style={styles.panel}>
      <Text variant="strong">Cards shared with me</Text>
      <ListStatus
        list={list}
        empty={{
          icon: 'card-outline',
          title: 'No card yet',
          note: 'No accessible published card was found among your saved Orvanta contacts. Receipt or delivery is not inferred.',
        }}
      />
      {rows.map((received) => (
        <ReceivedCard
          key={received.person.ovUserId}
          received={received}
          onIgnore={() => void cards.ignore(received.person.ovUserId)}
        />
      ))}
      <Button
        compact
        kind="quiet"
        label="Refresh received cards"
        disabled={status === 'loading'}
        onPress={() => void list.refresh()}
      />
    </View>
  );
}

interface ReceivedCardProps {
  received: BcgReceivedCard;
  onIgnore: () => void;
}

/**
 * The person's ovUserId goes to ReceivedFace as contactId, which is what the server is asked with.
 * Each row mounts its own ReceivedFace, so turning one card leaves the others as they are.
 */
function ReceivedCard({ received: { person, card }, onIgnore }: ReceivedCardProps) {
  return (
    <View style={styles.received}>
      <View style={styles.person}>
        <Text variant="label" numberOfLines={2} style={styles.name}>
          {person.name}: {card.title}
        </Text>
        <Button
          compact
          kind="link"
          label="Ignore"
          accessibilityLabel={`Ignore card from ${person.name}`}
          onPress={onIgnore}
        />
      </View>
      <ReceivedFace contactId={person.ovUserId} card={card} saveLabel="Save this card face" />
      <Text variant="caption" color="mutedText">
        Viewing or saving a card does not accept a contact request. The issuer may revoke future
        access, but cannot remotely delete a downloaded copy.
      </Text>
    </View>
  );
}

/**
 * The name asks for a width of 110 and grows into the room that is left. When the buttons don't
 * fit beside that width, they wrap to the next line.
 */
const styles = StyleSheet.create({
  panel: { gap: spacing.snug },
  person: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.small },
  name: { flexGrow: 1, flexShrink: 1, flexBasis: 110 },
  received: { gap: spacing.snug },
});
