/*
 * Draws the chosen contacts as a horizontal row of small faces with first names. The choice itself
 * belongs to the caller: a press only reports the person's id through onRemove, and the face
 * disappears once the caller passes a shorter chosen list.
 */
import { ScrollView, StyleSheet, View } from 'react-native';

import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { Icon } from '@/ui/Icon';
import { ownDirection, Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';

interface ChosenPeopleProps {
  people: readonly LocalContact[];
  /**
   * Account ids. An id that has no contact in people gets no face, so the row can be shorter than
   * this list.
   */
  chosen: readonly string[];
  /** Without it nobody can be removed. */
  onRemove?: (person: string) => void;
}

/** A row of faces; a press removes one. */
export function ChosenPeople({ people, chosen, onRemove }: ChosenPeopleProps) {
  // With onRemove absent the same faces are drawn, but they lose the cross and cannot be pressed,
  // which suits a row that is locked for a while.
  const colors = useColors();
  // Filtering people rather than mapping chosen gives the faces the order of the contact list, not
  // the order of choosing. The name is trimmed before the split because a leading space would make
  // the first part empty: " Ada Lovelace" becomes "Ada" only that way.
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.row}
    >
      {people
        .filter(({ ovUserId }) => chosen.includes(ovUserId))
        .map(({ ovUserId, name, avatar }) => (
          <Touchable
            key={ovUserId}
            accessibilityLabel={`Remove ${name}`}
            disabled={!onRemove}
            onPress={() => onRemove?.(ovUserId)}
            style={styles.person}
          >
            <View>
              <PersonAvatar name={name} uid={ovUserId} avatar={avatar} behind="surface" />
              {onRemove && (
                <View style={[styles.cross, { backgroundColor: colors.pressed }]}>
                  <Icon name="close" size={12} />
                </View>
              )}
            </View>
            <Text variant="caption" numberOfLines={1} style={ownDirection}>
              {name.trim().split(/\s+/)[0]}
            </Text>
          </Touchable>
        ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: { gap: spacing.tiny },
  person: {
    alignItems: 'center',
    gap: spacing.tiny,
    maxWidth: 76,
    padding: 6,
    borderRadius: radii.medium,
  },
  cross: {
    position: 'absolute',
    top: -3,
    right: -5,
    alignItems: 'center',
    justifyContent: 'center',
    width: 20,
    height: 20,
    borderRadius: radii.round,
  },
});
