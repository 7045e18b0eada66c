/*
 * Greets the user by name, beside their avatar and above the date. The greeting and the date are
 * made from the same time, so they can't contradict each other around midnight.
 */
import { StyleSheet, View } from 'react-native';

import { useHour } from '@/server/useHour';
import { useAppStore } from '@/store/appStore';
import { Avatar } from '@/ui/Avatar';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { greetingAt, longDate } from '../greeting';

export function Greeting() {
  const user = useAppStore((state) => state.user);
  // A time in milliseconds, not a number from 0 to 23, since greetingAt passes it to `new Date()`.
  const hour = useHour();
  // `||` replaces an empty name too, which `??` would keep.
  const name = user?.name || 'User';
  return (
    <View style={styles.greeting}>
      <Avatar name={name} seed={user?.ovUserId} uri={user?.avatar} size={60} />
      <View style={styles.words}>
        <Text color="mutedText">{greetingAt(hour)},</Text>
        <Text variant={name.length > 16 ? 'heading' : 'title'} numberOfLines={4}>
          {/* The hand never stands alone in the second line. */}
          {`${name}\u00a0👋`}
        </Text>
        <Text variant="note" color="mutedText" style={styles.date}>
          Orvanta OS · {longDate(hour)}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  greeting: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.medium,
    paddingTop: 14,
    paddingBottom: 10,
  },
  words: { flex: 1 },
  date: { marginTop: 2 },
});
