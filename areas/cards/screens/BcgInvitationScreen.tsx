/*
 * Shows the person's published cards with the ways to share them, and the requests that others
 * have sent. Two objects made once per account hold the data: one for sharing, one for the request
 * inbox. Both are opened while the screen has focus, and the sections read their stores and call
 * their methods. The card chosen in CardChoice goes through the sharing store back to the parent,
 * which hands it to the sharing sections.
 */
import { useFocusEffect, useLocalSearchParams, useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useOpenPage } from '@/navigation/useOpenPage';
import { useAppStore } from '@/store/appStore';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Choices } from '@/ui/forms/Choices';
import { ListStatus } from '@/ui/ListStatus';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { BCG_AVAILABLE } from '../service/transport';
import { type CardSharing, createCardSharing } from '../sharing/cardSharing';
import { createRequestInbox } from '../sharing/requestInbox';
import { Disclosure } from './editor/controls';
import { BcgCardRequestsInbox } from './sharing/BcgCardRequestsInbox';
import { BcgInternalCards } from './sharing/BcgInternalCards';
import { ShareCard } from './sharing/ShareCard';

/** Where business cards leave the phone, and where those of others arrive. */
export function BcgInvitationScreen() {
  // An empty string stands for nobody being signed in.
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  // The key makes React build the component anew when the account changes. Without it, the
  // useState below would keep the sharing object of the previous owner.
  return <CardsAndInvitations key={owner} owner={owner} />;
}

function CardsAndInvitations({ owner }: { owner: string }) {
  const router = useRouter();
  const openPage = useOpenPage();
  // The empty cardId is meant: useCardOfRoute in the editor takes it as a wish for the library,
  // whereas a missing one leaves the open card alone.
  const openLibrary = () => openPage('/bcg', { cardId: '' });
  // Passed as a function, so it runs on the first render and not on each one.
  const [sharing] = useState(() => createCardSharing(owner));
  const { contacts, selectedId, message } = useStore(sharing.store);
  const { rows: published, status } = useStore(sharing.published.store);
  // Reloading a list that already has rows still counts as loaded. Otherwise the sections below
  // would be unmounted on each reload and lose whether they were open.
  const isLoaded = status !== 'loading' || published.length > 0;
  // Undefined as long as selectedId matches no published card, for instance after the chosen one
  // has left the list. ShareCard is then not shown, and BcgInternalCards has to cope without a
  // card.
  const selected = published.find(({ id }) => id === selectedId);
  // What open returns serves as the clean-up when the screen loses focus. useCallback is needed
  // because useFocusEffect runs again for each new function it is given, which would be on each
  // render.
  useFocusEffect(useCallback(() => (BCG_AVAILABLE ? sharing.open() : undefined), [sharing]));
  // The push target for business_card_request sets this to "open", so that the requests are
  // unfolded on arrival.
  const { requests: startsWithRequests } = useLocalSearchParams();
  const [inbox] = useState(createRequestInbox);
  // Selects the rows alone, so other changes in that store don't render the whole screen again.
  const requests = useStore(inbox.list.store, ({ rows }) => rows);
  // Separate from the effect above, so each list is opened and ended on its own.
  useFocusEffect(useCallback(() => (BCG_AVAILABLE ? inbox.list.open() : undefined), [inbox]));
  return (
    <Screen
      header={
        <>
          <ScreenHeader title="Cards & Invitations" onBack={() => router.back()} />
          {/* In sight wherever the button was that failed. */}
          {message !== '' && (
            <View style={styles.message}>
              <Banner kind="error" message={message} />
            </View>
          )}
        </>
      }
      style={styles.content}
    >
      {!BCG_AVAILABLE && (
        <Banner
          kind="warning"
          message="The secured BCG service is not connected in this development build. Your card cannot be loaded or shared until the approved HTTPS endpoint is configured."
        />
      )}
      <Text variant="note" color="mutedText">
        Create and manage your Business Cards, invite someone to Orvanta with your referral, or
        share a Business Card alone for keeping.
      </Text>
      <View style={styles.buttons}>
        <Button compact label="Create Business Card" onPress={openLibrary} />
        <Button compact kind="quiet" label="Open Card Library" onPress={openLibrary} />
      </View>
      {isLoaded && (
        <Disclosure
          icon="mail-unread-outline"
          label="Review incoming Business Card Requests"
          count={requests.filter(({ status: state }) => state === 'pending').length}
          startsOpen={startsWithRequests === 'open'}
        >
          <BcgCardRequestsInbox inbox={inbox} publishedCards={published} contacts={contacts} />
        </Disclosure>
      )}
      {BCG_AVAILABLE && (
        <ListStatus
          list={sharing.published}
          empty={{
            icon: 'card-outline',
            title: 'No published Business Card yet',
            note: 'Create, review and publish a card through My Business Card before sharing it here.',
          }}
        />
      )}
      {published.length > 0 && <CardChoice sharing={sharing} />}
      {selected && <ShareCard sharing={sharing} card={selected} />}
      {isLoaded && (
        <Disclosure
          icon="people-outline"
          label="Share with an Orvanta contact / View received cards"
        >
          <BcgInternalCards sharing={sharing} selected={selected} />
        </Disclosure>
      )}
      <Text variant="caption" color="mutedText">
        Sharing opens your device&apos;s supported apps. You choose the recipient. It does not
        create an Orvanta contact, handshake or disclose unselected profile fields.
      </Text>
    </Screen>
  );
}

/**
 * Reads the stores itself instead of taking rows from its parent. The parent shows it only when
 * there is at least one published card. sharing.select is handed over bare, so it must work
 * without "this".
 */
function CardChoice({ sharing }: { sharing: CardSharing }) {
  // The default card just gets a remark in its note; what appears as chosen depends on selectedId.
  const { selectedId, defaultId } = useStore(sharing.store);
  const published = useStore(sharing.published.store, ({ rows }) => rows);
  return (
    <View style={styles.choice}>
      <Text variant="heading">Select a published Business Card</Text>
      <Choices
        choices={published.map(({ id, title, version }) => ({
          value: id,
          label: title,
          note: `Saved revision ${version}${id === defaultId ? ' · Default card' : ''}`,
        }))}
        chosen={selectedId}
        onChoose={sharing.select}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  content: { gap: spacing.medium },
  message: { paddingHorizontal: spacing.gutter, paddingBottom: spacing.small },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  choice: { gap: spacing.small },
});
