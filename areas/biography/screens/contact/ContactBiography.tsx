/*
 * Shows a contact's published biography in a card, below the questions this contact has asked the
 * user to confirm. `BiographyPanel` makes one session per contact and loads it at mount, on each
 * return to the foreground and on the refresh button. `Biography` reads the result from the
 * session's store and shows either the approved text with its credentials or a message. The key on
 * the contact's id gives another contact a new session.
 */
import { Fragment, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { ContactSectionProps } from '@/areas/people/screens/detail/contactSections';
import { onReturnToForeground } from '@/platform/app/appState';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { createShownBiography, type ShownBiography } from '../../contact/shownBiography';
import { loadMireliAcceptedContactBiography } from '../../service';
import { OpenAttestations } from '../profile/OpenAttestations';
import { Credentials } from './Credentials';

/** The professional biography on a contact's page. */
export const ContactBiography = ({ contact: { ovUserId } }: ContactSectionProps) => (
  <Fragment key={ovUserId}>
    {ovUserId !== '' && <OpenAttestations owner={ovUserId} />}
    <BiographyPanel contactId={ovUserId} />
  </Fragment>
);

function BiographyPanel({ contactId }: { contactId: string }) {
  // The loader keeps the `contactId` of the first render, which is right only as long as
  // `ContactBiography` remounts the panel for another contact.
  const [shown] = useState(() =>
    createShownBiography(
      () => loadMireliAcceptedContactBiography(contactId),
      'Professional biography is currently unavailable. Ordinary contact functions remain available.',
    ),
  );
  // While busy, the spinner replaces `Biography`, which is unmounted. Nothing is lost by that,
  // since `reply` and `isFull` live in the session's store and not in the component.
  const { isBusy } = useTaskOf(shown.tasks);
  useEffect(() => {
    // With an empty id the effect neither loads nor listens for the foreground, as there is nobody
    // to ask about.
    if (!contactId) return undefined;
    void shown.load();
    // What `onReturnToForeground` returns serves as the cleanup, so the listening ends with the
    // panel. `load` is handed over without its object.
    return onReturnToForeground(shown.load);
  }, [shown, contactId]);

  return (
    <Card style={styles.panel}>
      <View style={styles.line}>
        <CardTitle style={styles.title}>Professional Biography</CardTitle>
        <IconButton
          icon="refresh"
          label="Refresh professional biography"
          onPress={() => void shown.load()}
          style={styles.refresh}
        />
      </View>
      {isBusy ? <Spinner /> : <Biography shown={shown} />}
      <Text variant="caption" color="mutedText">
        Professional claims retain their Mirel verification status. Private supporting evidence is
        not shown.
      </Text>
    </Card>
  );
}

function Biography({ shown }: { shown: ShownBiography }) {
  const { reply, isFull } = useStore(shown.store);
  // Both conditions must hold: a biography that came under another `mode` is not shown. No reply,
  // another mode or a missing biography all end in the message below, and an empty `message` gives
  // way to the fixed sentence.
  const biography = reply?.mode === 'biography' && reply.biography;
  if (!biography) {
    return (
      <Text variant="note" color="softText">
        {reply?.message ||
          'No authorized professional biography available. Contact features are unaffected.'}
      </Text>
    );
  }
  // The button calls the same method for opening and closing; only its label follows `isFull`. The
  // full text is rendered in addition to the short introduction, not instead of it.
  return (
    <>
      <View style={styles.line}>
        <Icon name="checkmark-circle" size={16} color="accent" />
        <Text variant="note" color="accent" style={styles.title}>
          Owner-approved published version
        </Text>
      </View>
      <Text selectable>{biography.shortIntroduction}</Text>
      <Credentials biography={biography} />
      {isFull && (
        <Text selectable color="softText">
          {biography.fullBiography}
        </Text>
      )}
      <Button
        compact
        kind="quiet"
        label={isFull ? 'Close Full Biography' : 'Read Full Biography'}
        onPress={() => void shown.refreshStage9OnRead()}
      />
    </>
  );
}

/**
 * `title` is shared by the card's heading and the approval line; its flex pushes the refresh
 * button to the right edge.
 */
const styles = StyleSheet.create({
  panel: { gap: spacing.snug },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flex: 1 },
  // Without making the heading's line higher.
  refresh: { marginVertical: -spacing.snug, marginRight: -spacing.small },
});
