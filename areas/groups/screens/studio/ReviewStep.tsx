/*
 * Sums up the group about to be created and allows last changes before the invitations go out.
 * Everything shown is read from the studio's store, so a person removed or an expiry changed here
 * alters the same data the earlier steps wrote. The studio's tasks say whether the creation is
 * running, and the controls on this page are locked for that time. Nothing on the page starts the
 * creation; it only reports its progress.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { files } from '@/platform/storage/files';
import { useTaskOf } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Spinner } from '@/ui/Spinner';
import { ownDirection, Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { Studio } from '../../founding/studio';
import { ChosenPeople } from '../people/ChosenPeople';
import { ExpiryPicker } from '../people/ExpiryPicker';

interface ReviewStepProps {
  studio: Studio;
  /**
   * Needed to turn the invited ids into names and faces. Unlike in the step for choosing members,
   * null is not accepted, so the caller has to settle the loading case.
   */
  people: readonly LocalContact[];
}

export function ReviewStep({ studio, people }: ReviewStepProps) {
  const { name, purpose, photo, expiry, invitees, progress } = useStore(studio.store);
  // The busy state belongs to the studio's tasks and not to this component, so the page locks
  // itself also for work that was started elsewhere.
  const { isBusy } = useTaskOf(studio.tasks);
  // Derived from the list on each render, so the people count and the sentence about the
  // invitations change together when someone is removed.
  const count = invitees.length;
  // Edit only sets the step back to the details, and the entries stay in the store. While busy,
  // onRemove is withheld, which takes the crosses off the faces and disables them, so the list
  // cannot change under the running creation. The count picks the word: 1 gives "1 invitation", 0
  // or 2 give "invitations". The explicit space after it is needed because JSX drops the line
  // break there. Progress appears whenever its text is not empty, independently of the busy
  // notice, and the polite live region has changes announced without interrupting.
  return (
    <>
      <Card style={styles.group}>
        <Avatar name={name} uri={files.sourceOf(photo)} size={56} behind="surface" />
        <View style={styles.words}>
          <Text variant="strong" numberOfLines={2} style={ownDirection}>
            {name.trim()}
          </Text>
          <Text variant="note" color="mutedText" numberOfLines={2} style={ownDirection}>
            {purpose.trim() || 'No purpose added'}
          </Text>
        </View>
        <Button
          compact
          kind="link"
          label="Edit"
          disabled={isBusy}
          onPress={() => studio.change({ step: 'details' })}
        />
      </Card>
      <Card style={styles.card}>
        <View style={styles.title}>
          <Text variant="strong" style={styles.words}>
            Members to invite
          </Text>
          <Text variant="label" color="softText">
            {count} people
          </Text>
        </View>
        <ChosenPeople
          people={people}
          chosen={invitees}
          onRemove={isBusy ? undefined : studio.toggle}
        />
      </Card>
      <Card style={styles.card}>
        <View>
          <Text variant="strong">Invitation expiry</Text>
          <Text variant="note" color="mutedText">
            Invitations expire automatically if they are not accepted.
          </Text>
        </View>
        <ExpiryPicker
          daysLabel="Custom expiry in days (up to 90)"
          value={expiry}
          disabled={isBusy}
          onChange={(changed) => studio.change({ expiry: changed })}
        />
      </Card>
      <Card>
        <Text variant="strong">Ready to create</Text>
        <Text variant="note" color="mutedText">
          A secure group will be created and {count} {count === 1 ? 'invitation' : 'invitations'}{' '}
          will be sent.
        </Text>
      </Card>
      {progress !== '' && (
        <View accessibilityLiveRegion="polite" style={styles.progress}>
          <Spinner size={18} />
          <Text variant="note" color="softText">
            {progress}
          </Text>
        </View>
      )}
      {isBusy && (
        <Text variant="caption" color="mutedText" style={styles.wait}>
          Please wait. Repeated taps are disabled while Orvanta finishes setup.
        </Text>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  group: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug, paddingRight: 0 },
  words: { flex: 1 },
  card: { gap: spacing.snug },
  title: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  progress: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
  },
  wait: { textAlign: 'center' },
});
