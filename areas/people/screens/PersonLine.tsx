/*
 * Lays out one person as a row: the picture at the left, the name and number in the flexible
 * middle, and whatever the caller passes as children at the right end. It holds no state.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { PersonAvatar } from './person/PersonAvatar';

interface PersonLineProps {
  name: string;
  uid: string;
  avatar: string;
  /**
   * Grouped for display only. An empty string leaves out the line, so the name stands alone beside
   * the picture.
   */
  phone: string;
  size?: number;
  /** Shown at the right end. */
  children?: ReactNode;
}

/** A person's picture, name and number. */
export function PersonLine({ name, uid, avatar, phone, size = 46, children }: PersonLineProps) {
  return (
    <View style={styles.person}>
      <PersonAvatar name={name} uid={uid} avatar={avatar} size={size} behind="surface" />
      <View style={styles.words}>
        <Text variant="strong" numberOfLines={2}>
          {name}
        </Text>
        {phone !== '' && (
          <Text variant="note" color="mutedText" numberOfLines={1}>
            {groupNumber(phone)}
          </Text>
        )}
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
});
