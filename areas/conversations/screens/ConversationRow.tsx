/*
 * Draws one conversation of the list, and the line between two rows. The row holds no state of its
 * own: everything shown comes from the props, apart from the hour, which decides how the time is
 * written.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { formatTimeOrDay } from '@/base/dates';
import { useHour } from '@/server/useHour';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { type ConversationListRow, identityOf } from '../conversationList';

interface ConversationRowProps {
  row: ConversationListRow;
  /** Whoever looks over the shoulder reads no names. */
  hasPrivateNews: boolean;
  onPress: (row: ConversationListRow) => void;
}

/**
 * `memo` compares the props by identity, so it spares a render only while the list passes the same
 * `row` object and the same `onPress`.
 */
export const ConversationRow = memo(function ConversationRow({
  row,
  hasPrivateNews,
  onPress,
}: ConversationRowProps) {
  // Direct chats have no group name, so the person's name serves as title and for the avatar.
  const title = row.groupName || row.name;
  // Gives `formatTimeOrDay` its second argument, so a row that is otherwise unchanged renders
  // again when the hour changes.
  const hour = useHour();
  return (
    <ListRow
      title={title}
      titleIcon={row.muted ? 'notifications-off' : undefined}
      titleIconLabel="muted"
      note={row.lastMessage}
      time={row.lastTs ? formatTimeOrDay(row.lastTs, hour) : ''}
      count={row.unreadCount}
      countLabel="unread"
      leading={
        <PersonAvatar
          name={title}
          uid={identityOf(row)}
          avatar={row.groupAvatar || row.avatar || undefined}
        />
      }
      onPress={() => onPress(row)}
    >
      {hasPrivateNews && (
        <Text variant="caption" color="accent" numberOfLines={1}>
          New in a private discussion
        </Text>
      )}
    </ListRow>
  );
});

export function RowSeparator() {
  const { border } = useColors();
  return <View style={[styles.separator, { backgroundColor: border }]} />;
}

/**
 * The negative margin cancels the line's height, so separators add nothing to the height of the
 * list.
 */
const styles = StyleSheet.create({
  // Behind the picture of 44 points and the gap of 14 beside it.
  separator: { height: 1, marginTop: -1, marginLeft: spacing.gutter + 44 + 14 },
});
