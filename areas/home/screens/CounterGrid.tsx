/*
 * Draws four numbers in a card with two columns. Contacts and requests come from the caller, the
 * unread chats from a hook, and the workspaces from a constant. All go through the same cell,
 * which shows a dash for a number that is missing but "0" for a real zero.
 */
import { StyleSheet, View } from 'react-native';

import { useUnreadCount } from '@/areas/root/screens/tabs/unreadCount';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import type { HomeCounters } from '../counters';

/** Not counted yet. */
const workspaces = 2;

/** What isn't known yet is missing. */
export function CounterGrid({ contacts, requests }: Partial<HomeCounters>) {
  return (
    <Card padded={false} style={styles.grid}>
      <Counter label="Contacts" value={contacts} />
      <Counter label="Contact requests" value={requests} isNews />
      <UnreadCounter />
      <Counter label="Workspaces" value={workspaces} />
    </Card>
  );
}

/**
 * Calls the hook in a component of its own, so that a new unread count redraws this cell and not
 * the whole grid.
 */
const UnreadCounter = () => <Counter label="Chats" value={useUnreadCount()} isNews />;

interface CounterProps {
  label: string;
  value: number | undefined;
  /** Highlights numbers above 0, which need attention. */
  isNews?: boolean;
}

/**
 * The accent needs a truthy value: 3 requests are highlighted, while 0 and a missing number keep
 * the normal text colour.
 */
function Counter({ label, value, isNews = false }: CounterProps) {
  const colors = useColors();
  return (
    <View
      accessible
      accessibilityLabel={`${label}: ${value ?? 'not known yet'}`}
      style={[styles.cell, { borderColor: colors.border }]}
    >
      <Text
        variant="figure"
        color={isNews && value ? 'accent' : 'text'}
        numberOfLines={1}
        adjustsFontSizeToFit
      >
        {value ?? '—'}
      </Text>
      <Text variant="overline" color="mutedText" maxFontSizeMultiplier={1.3}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  // The card cuts off the outer lines.
  cell: {
    width: '50%',
    flexGrow: 1,
    marginTop: -1,
    marginLeft: -1,
    paddingTop: spacing.medium,
    paddingHorizontal: 18,
    paddingBottom: 14,
    borderTopWidth: 1,
    borderLeftWidth: 1,
  },
});
