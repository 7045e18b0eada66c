/*
 * Shows one contact's page, with ways to reach the person, sections supplied by the caller and the
 * actions that change the relationship. Whether the relationship has ended is worked out from two
 * sources, the phone's own records in the session and the person's presence, and that result
 * decides which buttons and picture appear. Messages and calls are not started here: they are left
 * in the inbox for other parts of the app to pick up. Closing goes through the session, which
 * holds the opened contact.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { CALLS_ENABLED } from '@/config/calls';
import { inbox } from '@/navigation/inbox';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import type { LocalContact } from '../../contacts/localContacts';
import { partedLabel } from '../../presence/contactPresence';
import type { ContactsSession } from '../contactsSession';
import { endedColors, endedText } from '../endedRelationship';
import { Page } from '../Page';
import { PersonAvatar } from '../person/PersonAvatar';
import { PresentAvatar, useSeenPresence } from '../person/PresentAvatar';
import { RequestPage } from '../search/RequestPage';
import { useContacts } from '../useContacts';
import type { ContactSections } from './contactSections';
import { RelationshipActions } from './RelationshipActions';

interface ContactPageProps {
  session: ContactsSession;
  contact: LocalContact;
  sections: ContactSections;
}

export function ContactPage({ session, contact, sections }: ContactPageProps) {
  const { name, phone, ovUserId, avatar } = contact;
  const router = useRouter();
  // Undefined while this phone has no record of an ending, so its mere presence counts as ended
  // further down.
  const ended = useContacts(session, (state) => state.endedById.get(ovUserId));
  const isBlocked = useContacts(session, (state) => state.blockedIds.has(ovUserId));
  // A contact known to have ended gets an empty id instead of a skipped call, because hooks must
  // run on every render.
  const presence = useSeenPresence(ended ? '' : ovUserId);
  // This phone may not have heard yet that the relationship has ended.
  const parted = partedLabel(presence);
  // Hides the business card and biography sections. It looks at presence alone, so a record on
  // this phone does not set it.
  const isUnconnected = presence?.lifecycleStatus === 'not_connected';
  // Either source is enough: with no record on the phone but a label from presence, the page
  // already drops the call buttons and offers a contact request.
  const isEnded = ended !== undefined || parted !== '';
  // The phone's record takes precedence, and presence is consulted only without one. If there is
  // no record and presence says 'counterpart_deleted', this is true and the contact request button
  // is left out.
  const isGone = (ended?.state ?? presence?.lifecycleStatus) === 'counterpart_deleted';
  const [isAsking, setAsking] = useState(false);
  // Once the relationship has ended, the plain picture replaces the one that shows presence.
  const Picture = isEnded ? PersonAvatar : PresentAvatar;
  const close = () => session.closeContact(contact);

  // The page covers the whole app, so it closes before the chat opens. The person is left in the
  // inbox before navigating, so the entry is already there when the tab shows.
  const message = () => {
    close();
    inbox.leave({ pendingMessagePerson: { ovUserId, name, phone, avatar } });
    router.navigate('/(tabs)/comms');
  };
  // Returns the press handler, so `call(true)` in the markup only prepares a video call and
  // nothing starts until the button is pressed.
  const call = (isVideo: boolean) => () => {
    // It would cover the chat that people can open during the call.
    close();
    inbox.leave({ pendingOutgoingCall: { ovUserId, name, avatar, phone, isVideo } });
  };

  // Both sections get the same props, so they agree with this page on whether the contact is
  // blocked or ended.
  const known = { contact, isBlocked, isEnded, onMessage: message };

  // This return comes after all the hooks, whose order must not change between renders. Going back
  // shows the contact's page again, while a sent request closes the contact altogether.
  if (isAsking) {
    const back = () => setAsking(false);
    return <RequestPage session={session} person={contact} onBack={back} onSent={close} />;
  }
  return (
    <Page title="Contact" onBack={close}>
      <View style={styles.person}>
        <Picture name={name} uid={ovUserId} avatar={avatar} size={86} />
        <Text
          variant={name.length > 16 ? 'heading' : 'title'}
          numberOfLines={4}
          style={styles.name}
        >
          {name}
        </Text>
        {phone !== '' && (
          <Text selectable color="mutedText">
            {groupNumber(phone)}
          </Text>
        )}
        {ended && (
          <Text variant="label" color={endedColors[ended.state]} style={styles.ended}>
            {endedText(ended)}
          </Text>
        )}
        {parted !== '' && (
          <Text variant="label" color="mutedText" style={styles.ended}>
            {parted}
          </Text>
        )}
      </View>
      <View style={styles.reach}>
        <ReachButton label="Message" icon="chatbubble-ellipses-outline" onPress={message} />
        {isEnded && !isGone && (
          <ReachButton
            label="Contact request"
            icon="person-add-outline"
            onPress={() => setAsking(true)}
          />
        )}
        {CALLS_ENABLED && !isEnded && (
          <>
            <ReachButton label="Audio" icon="call-outline" onPress={call(false)} />
            <ReachButton label="Video" icon="videocam-outline" onPress={call(true)} />
          </>
        )}
      </View>
      {!isUnconnected && (
        <>
          <sections.BusinessCard {...known} />
          <sections.Biography {...known} />
        </>
      )}
      <Card>
        <SectionLabel>Orvanta contact</SectionLabel>
        <Text variant="strong" style={styles.cardName}>
          {name}
        </Text>
        {phone !== '' && (
          <Text variant="note" color="mutedText">
            {groupNumber(phone)}
          </Text>
        )}
      </Card>
      <RelationshipActions session={session} contact={contact} isEnded={isEnded} />
    </Page>
  );
}

interface ReachButtonProps {
  label: string;
  icon: IconName;
  onPress: () => void;
}

/**
 * Each button takes an equal share of the row, so the width adapts to the two to four that are
 * shown. The limit on font scaling keeps the labels within it.
 */
function ReachButton({ label, icon, onPress }: ReachButtonProps) {
  const colors = useColors();
  return (
    <Touchable onPress={onPress} style={[styles.button, { backgroundColor: colors.surface }]}>
      <Icon name={icon} color="accent" />
      <Text variant="label" maxFontSizeMultiplier={1.3}>
        {label}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  person: { alignItems: 'center', paddingTop: spacing.small, paddingBottom: spacing.gutter },
  name: { marginTop: 14, marginBottom: 2, textAlign: 'center' },
  ended: { marginTop: spacing.small },
  reach: { flexDirection: 'row', gap: 10 },
  button: {
    flex: 1,
    alignItems: 'center',
    gap: 6,
    paddingTop: spacing.snug,
    paddingBottom: 10,
    borderRadius: radii.large,
  },
  cardName: { marginTop: spacing.small },
});
