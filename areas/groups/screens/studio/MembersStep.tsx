/*
 * Lets the founder of a group choose whom to invite. The ids of those chosen live in the studio's
 * store as invitees; the picker and the row of faces both show that one list and change it through
 * the same studio.toggle, so they cannot disagree. The card with the faces is passed to the picker
 * as its top and scrolls with the contacts.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { Studio } from '../../founding/studio';
import { ChosenPeople } from '../people/ChosenPeople';
import { PeoplePicker } from '../people/PeoplePicker';

interface MembersStepProps {
  studio: Studio;
  /**
   * Null while the contacts load. The picker then shows its loading state and does not render top,
   * so the empty array given to ChosenPeople below is never seen as an empty row.
   */
  people: readonly LocalContact[] | null;
}

export function MembersStep({ studio, people }: MembersStepProps) {
  // Both counts come from the ids, not from the faces: with 3 ids of which one has no contact in
  // people, the heading says 3 and the row shows 2.
  const { invitees } = useStore(studio.store);
  // The card exists only while someone is chosen, so clearing all also removes the button that did
  // it. studio.toggle is handed over as a bare function and therefore must not depend on being
  // called on studio. The wish for two people is only stated here; choosing and clearing work with
  // any number.
  return (
    <>
      <View style={styles.head}>
        <View style={styles.words}>
          <Text variant="strong">Add Members</Text>
          <Text variant="note" color="mutedText">
            Select at least two people to invite.
          </Text>
        </View>
        <Text variant="label" color="softText">
          {invitees.length} selected
        </Text>
      </View>
      <PeoplePicker
        people={people}
        chosen={invitees}
        onToggle={studio.toggle}
        searchPlaceholder="Search contacts…"
        emptyTitle="No contacts found"
        top={
          invitees.length > 0 ? (
            <Card style={styles.chosen}>
              <View style={styles.title}>
                <Text variant="strong" style={styles.words}>
                  Selected Members ({invitees.length})
                </Text>
                <Button
                  compact
                  kind="link"
                  label="Clear all"
                  onPress={() => studio.change({ invitees: [] })}
                />
              </View>
              <ChosenPeople people={people ?? []} chosen={invitees} onRemove={studio.toggle} />
            </Card>
          ) : undefined
        }
      />
    </>
  );
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    paddingHorizontal: spacing.gutter,
    paddingBottom: spacing.snug,
  },
  words: { flex: 1 },
  chosen: {
    marginHorizontal: spacing.gutter,
    marginVertical: spacing.small,
    paddingVertical: spacing.small,
  },
  title: { flexDirection: 'row', alignItems: 'center' },
});
