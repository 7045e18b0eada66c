/*
 * Draws one contact of a list: an avatar, the name, the phone number if there is one, and how the
 * relationship ended if it did. An ended relationship also swaps the avatar that shows presence
 * for a plain one. A press hands the whole contact back to the list.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import type { LocalContact } from '@/lib/contacts/localContacts';
import type { LocalRelationshipState } from '@/lib/relationships/localStates';
import { PersonAvatar } from '../../people/PersonAvatar';
import { PresentAvatar } from '../../people/PresentAvatar';
import { Icon } from '../../ui/Icon';
import { Text } from '../../ui/Text';
import { Touchable } from '../../ui/Touchable';
import { sizes, spacing, useColors } from '../../ui/theme';
import { endedText } from '../endedRelationship';

interface ContactRowProps {
  contact: LocalContact;
  /** How the relationship ended; it hides whether the person is there. */
  ended?: LocalRelationshipState;
  /** The line above, for every row but the first. */
  separator: boolean;
  /**
   * Gets the contact as an argument, so a list can give the same function to all its rows. A new
   * function for each row would make memo draw them all again.
   */
  onPress: (contact: LocalContact) => void;
}

export const ContactRow = memo(function ContactRow({
  contact,
  ended,
  separator,
  onPress,
}: ContactRowProps) {
  const colors = useColors();
  // Shared by both kinds of avatar, so the picture keeps its size and its source when a
  // relationship ends.
  const person = {
    name: contact.name,
    uid: contact.ovUserId,
    avatar: contact.avatar,
    size: 46,
  };
  return (
    <Touchable onPress={() => onPress(contact)} style={styles.row}>
      {ended ? <PersonAvatar {...person} /> : <PresentAvatar isInList {...person} />}
      <View style={styles.body}>
        {separator && <View style={[styles.separator, { backgroundColor: colors.border }]} />}
        <Text variant="strong" numberOfLines={1}>
          {contact.name}
        </Text>
        {contact.phone !== '' && (
          <Text variant="note" color="mutedText" numberOfLines={1}>
            {contact.phone}
          </Text>
        )}
        {ended && (
          <Text variant="caption" color="warning" numberOfLines={1}>
            {endedText(ended)}
          </Text>
        )}
      </View>
      <Icon name="chevron-forward" size={16} color="mutedText" />
    </Touchable>
  );
});

/**
 * The body stretches to the full height of the row, which puts the line at its top on the row's
 * upper edge. The line starts where the body does, to the right of the avatar.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: sizes.row,
    paddingHorizontal: spacing.gutter,
    overflow: 'hidden',
  },
  body: {
    flex: 1,
    alignSelf: 'stretch',
    justifyContent: 'center',
    gap: 2,
    paddingVertical: 10,
  },
  // Reaches beyond the row's padding; the row cuts it off at the edge.
  separator: { position: 'absolute', top: 0, left: 0, right: -100, height: 1 },
});
