/*
 * Adds to a contact request a link that fetches the requester's professional introduction on
 * demand and folds it away again. Nothing is requested until the link is pressed. The session's
 * store holds the reply, and `Introduction` reads from the same session to show the biography or a
 * message. Failing to get one does not stand in the way of answering the request.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { RequestSectionProps } from '@/areas/people/screens/detail/contactSections';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { createShownBiography, type ShownBiography } from '../../contact/shownBiography';
import { loadMireliConreqBiography } from '../../service';
import { Credentials } from './Credentials';

/** Who asks to become a contact, from their professional biography. */
export function RequesterBiography({ request }: RequestSectionProps) {
  // `||` also skips an empty `supabaseId`, so the request's own id is then used.
  const key = request.supabaseId || request.id;
  // The session and its key are fixed at mount, so one mounted instance serves one request.
  const [shown] = useState(() =>
    createShownBiography(
      () => loadMireliConreqBiography(key),
      'Professional information is temporarily unavailable. You may still accept or decline.',
    ),
  );
  const { reply } = useStore(shown.store);
  const { isBusy } = useTaskOf(shown.tasks);
  // There is no separate flag for open and closed: label, press and the introduction all follow
  // `reply`. Pressing with a reply closes the session, without one it loads.
  return (
    <View style={styles.panel}>
      <Button
        compact
        kind="link"
        icon="briefcase-outline"
        label={reply ? 'Hide professional introduction' : 'View professional introduction'}
        busy={isBusy}
        onPress={() => (reply ? shown.close() : void shown.load())}
        style={styles.toggle}
      />
      {reply && <Introduction shown={shown} />}
    </View>
  );
}

/**
 * A reply without a biography still counts as a reply: the link then offers to hide, and this
 * component shows the reply's message or, if that is empty, the fixed sentence.
 */
function Introduction({ shown }: { shown: ShownBiography }) {
  const colors = useColors();
  const { reply, isFull } = useStore(shown.store);
  // A biography is accepted only under the mode "biography"; everything else gives a falsy value
  // and leads to the message.
  const biography = reply?.mode === 'biography' && reply.biography;
  if (!biography) {
    return (
      <Text variant="note" color="softText">
        {reply?.message || 'Professional information unavailable. You can still accept or decline.'}
      </Text>
    );
  }
  // `fullBiography` is already part of the reply, and `isFull` merely decides whether it is
  // rendered below the credentials.
  return (
    <View style={[styles.box, { backgroundColor: colors.raised }]}>
      <SectionLabel>Owner-approved published biography</SectionLabel>
      <Text variant="strong">Professional introduction</Text>
      <Text selectable variant="note">
        {biography.shortIntroduction}
      </Text>
      <Credentials biography={biography} />
      {isFull && (
        <Text selectable variant="note" color="softText">
          {biography.fullBiography}
        </Text>
      )}
      <Button
        compact
        kind="link"
        label={isFull ? 'Show less' : 'Read Full Biography'}
        onPress={shown.toggleFull}
      />
      <Text variant="caption" color="mutedText">
        Professional claims should be verified independently where appropriate.
      </Text>
    </View>
  );
}

/**
 * `alignSelf` keeps the link as wide as its label instead of stretching it across the panel.
 */
const styles = StyleSheet.create({
  panel: { gap: spacing.small },
  toggle: { alignSelf: 'flex-start', paddingHorizontal: 0 },
  box: { gap: spacing.small, padding: 14, borderRadius: radii.medium },
});
