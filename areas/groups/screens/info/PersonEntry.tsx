/*
 * Lays out a person's picture, name, status and note in a row, followed by whatever buttons the
 * caller passes as children. It keeps no state and decides nothing: texts and colors arrive ready
 * from the caller, and an empty status or note takes up no line.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { ownDirection, Text } from '@/ui/Text';
import { type Colors, spacing } from '@/ui/theme';

interface PersonEntryProps {
  name: string;
  uid: string;
  /**
   * Null means there is no picture, and is handed to PersonAvatar as undefined.
   */
  avatar: string | null;
  /** In capitals below the name. */
  status?: string;
  statusColor?: keyof Colors;
  note?: string;
  /** Buttons. They wrap below the person where there is no room. */
  children?: ReactNode;
}

/** A person in a card, with what can be done for them. */
export const PersonEntry = ({
  name,
  uid,
  avatar,
  status = '',
  statusColor = 'mutedText',
  note = '',
  children,
}: PersonEntryProps) => (
  <View style={styles.entry}>
    <PersonAvatar name={name} uid={uid} avatar={avatar ?? undefined} size={40} behind="surface" />
    <View style={styles.words}>
      <Text variant="strong" numberOfLines={1} style={ownDirection}>
        {name}
      </Text>
      {status !== '' && (
        <Text variant="overline" color={statusColor}>
          {status}
        </Text>
      )}
      {note !== '' && (
        <Text variant="caption" color="mutedText">
          {note}
        </Text>
      )}
    </View>
    <View style={styles.actions}>{children}</View>
  </View>
);

/**
 * `words` starts from a width of 120 and grows, which pushes the buttons to the far end. If the
 * picture of 40, those 120, the gaps and the buttons don't fit side by side, the buttons wrap to
 * the next line. With minWidth 0 the words can shrink below the width of their text, so a long
 * name is cut to its one line and doesn't widen the row.
 */
const styles = StyleSheet.create({
  entry: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.snug },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 120, minWidth: 0 },
  actions: { flexDirection: 'row', gap: spacing.small },
});
