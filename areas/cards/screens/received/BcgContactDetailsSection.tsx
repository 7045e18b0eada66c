/*
 * Shows the business card a contact has shared, or the means to ask for one. The outer component
 * works out whether asking is allowed and mounts a panel for that contact and that answer. The
 * panel creates one session, follows it while mounted, and draws what its store says. The parts
 * below it share that session: they read its store and tasks, and call its methods for requests,
 * reloading and the contact file.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { conversationIdOf } from '@/areas/chat';
import type { ContactSectionProps } from '@/areas/people/screens/detail/contactSections';
import { formatDay } from '@/base/dates';
import { groupNumber } from '@/base/phoneCountries';
import { inbox } from '@/navigation/inbox';
import { useAppStore } from '@/store/appStore';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Spinner } from '@/ui/Spinner';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { type ContactCard, createContactCard } from '../../received/contactCard';
import { allowBcgContactQuery } from '../../received/mayAskForCard';
import { Disclosure } from '../editor/controls';
import { ReceivedFace } from './ReceivedFace';

/** The business card on a contact's page. */
export function BcgContactDetailsSection(props: ContactSectionProps) {
  const { contact, isBlocked, isEnded } = props;
  const me = useAppStore((state) => state.user?.ovUserId ?? '');
  const isAllowed = allowBcgContactQuery(me, contact.ovUserId, isBlocked, isEnded);
  // A new key remounts the panel, and that is what replaces the session, since the panel creates
  // it once per mount. Blocking a contact may turn "42 true" into "42 false", and the session made
  // under the old permission is then dropped. Other changes to the contact keep the running
  // session.
  const key = `${contact.ovUserId} ${isAllowed}`;
  return <ContactCardPanel key={key} {...props} me={me} isAllowed={isAllowed} />;
}

interface PanelProps extends ContactSectionProps {
  me: string;
  isAllowed: boolean;
}

function ContactCardPanel({ me, contact, isAllowed, onMessage }: PanelProps) {
  // The initializer form keeps this to one session per mount. Calling createContactCard directly
  // in the render would make a new one each time and lose the state.
  const [session] = useState(() => createContactCard(contact, isAllowed));
  const { state, card, message } = useStore(session.store);
  // A task's problem comes before the session's own message in the one red line at the bottom.
  // When both are '' the line is not drawn.
  const { problem } = useTaskOf(session.tasks);
  // What follow returns goes to React as the cleanup, so it runs when the panel unmounts or the
  // session changes.
  useEffect(() => session.follow(), [session]);

  // Puts the text in the inbox as a pending reply for this conversation and then calls onMessage.
  // The order matters: the reply has to be there before the page is left for the chat. Nothing is
  // sent here.
  const askInChat = () => {
    const conversationId = conversationIdOf(me, contact);
    const text = 'Hello, could you please share your Business Card with me on Orvanta?';
    inbox.leave({ pendingChatReply: { conversationId, text } });
    onMessage();
  };

  return (
    <Card style={styles.panel}>
      <View>
        <CardTitle>Business Card</CardTitle>
        <Text variant="note" color="mutedText">
          Published professional information shared with this accepted Orvanta contact.
        </Text>
      </View>
      {state === 'loading' && <Spinner />}
      {state === 'restricted' && (
        <Text variant="note">
          Business Card access is unavailable for this contact or relationship. Normal contact
          features are unchanged.
        </Text>
      )}
      {state === 'unavailable' && (
        <>
          <Text variant="note">
            Business Card information could not be checked. No business information has been
            assumed.
          </Text>
          <Button
            compact
            kind="quiet"
            label="Retry Business Card"
            onPress={() => void session.load()}
          />
        </>
      )}
      {state === 'none' && <NoCard session={session} onAskInChat={askInChat} />}
      {card && (
        <>
          <Text variant="label">{card.title}</Text>
          <Text variant="caption" color="mutedText">
            Published shared card · version {card.version}
          </Text>
          <ReceivedFace contactId={contact.ovUserId} card={card} saveLabel="Save Card Image" />
          <ContactFile session={session} name={contact.name} phone={contact.phone} />
          <Button compact kind="link" label="Refresh" onPress={() => void session.load()} />
        </>
      )}
      {(problem || message) !== '' && (
        <Text variant="note" color="dangerText">
          {problem || message}
        </Text>
      )}
    </Card>
  );
}

/**
 * Stands in for the card when the state is 'none'. A pending request in the store swaps the send
 * button for one that cancels exactly that request, so the two are not offered together.
 */
function NoCard({ session, onAskInChat }: { session: ContactCard; onAskInChat: () => void }) {
  const request = useStore(session.store, (state) => state.request);
  // Holds back sending and cancelling while a task of the session runs. The chat button stays
  // usable, as it does not go through the session's tasks.
  const { isBusy } = useTaskOf(session.tasks);
  return (
    <>
      <Text variant="note">No published Business Card has been shared with you.</Text>
      {request ? (
        <>
          <Text variant="note">Card request pending · expires {formatDay(request.expiresAt)}</Text>
          <Button
            compact
            kind="quiet"
            label="Cancel pending card request"
            disabled={isBusy}
            onPress={() => session.confirmCancel(request)}
          />
        </>
      ) : (
        <Button
          compact
          kind="quiet"
          icon="id-card-outline"
          label="Send Business Card Request"
          disabled={isBusy}
          onPress={session.confirmRequest}
        />
      )}
      <Button compact kind="link" label="Request in Chat Instead" onPress={onAskInChat} />
      <Text variant="caption" color="mutedText">
        A saved request requires the owner to approve a published card. Chat requests are drafts and
        send only when you approve them.
      </Text>
    </>
  );
}

interface ContactFileProps {
  session: ContactCard;
  name: string;
  phone: string;
}

/**
 * Lets the person look over the fields before sharing them as a file. The number passed in serves
 * the note alone; the session is told just whether to include it. Without a name the share button
 * stays disabled.
 */
function ContactFile({ session, name, phone }: ContactFileProps) {
  // Starts off, so the telephone is included after a deliberate switch and not by default. A
  // remount of the panel sets it back.
  const [includesPhone, setIncludesPhone] = useState(false);
  const { isBusy } = useTaskOf(session.tasks);
  return (
    <Disclosure icon="person-add-outline" label="Review Contact Fields">
      <Text variant="note" color="mutedText">
        Only the details already permitted in this contact are available for export. Review them
        before importing into Android Contacts.
      </Text>
      <Text variant="label">Name: {name || 'Not provided'}</Text>
      <SwitchRow
        inset
        title="Include telephone"
        note={groupNumber(phone) || 'Not available'}
        value={includesPhone}
        onChange={setIncludesPhone}
      />
      <Button
        compact
        kind="quiet"
        label="Share reviewed .vcf to Android Contacts"
        disabled={isBusy || !name}
        onPress={() => void session.shareContactFile(includesPhone)}
      />
    </Disclosure>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.snug },
});
