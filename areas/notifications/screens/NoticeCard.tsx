/*
 * Draws one notification as a card that can be opened or dismissed. For a chat it adds
 * `QuickActions`, which shows either a row of buttons or, while a reply is being written, a text
 * field. The actions themselves run in `runQuickAction`; the card only reports opening and writing
 * to its parent, which can then close a tray or keep the card on screen.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { runQuickAction } from '@/platform/notifications/chatNotifications';
import { removeNotice, type ShownNotice, tapNotice } from '@/platform/notifications/noticeBoard';
import { type QuickAction, quickActions } from '@/platform/notifications/quickActions';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { IconTile } from '@/ui/IconTile';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';

interface NoticeCardProps {
  notice: ShownNotice;
  /** Called when the person opens the notification. */
  onOpen?: () => void;
  /** Called when the person starts or stops writing a reply. */
  onWriting?: (isWriting: boolean) => void;
}

/**
 * Works without either callback: the tray passes only `onOpen`, and the peek only `onWriting`.
 */
export function NoticeCard({ notice, onOpen, onWriting }: NoticeCardProps) {
  const colors = useColors();
  // The parent hears of it before the tap is handled, so a tray can close ahead of whatever the
  // tap opens.
  const open = () => {
    onOpen?.();
    tapNotice(notice);
  };
  return (
    <View style={[styles.card, { backgroundColor: colors.raised }]}>
      <View style={styles.top}>
        <Touchable
          accessibilityLabel={[notice.title, notice.subtitle, notice.body]
            .filter(Boolean)
            .join(': ')}
          onPress={open}
          style={styles.content}
        >
          <IconTile icon={notice.isChat ? 'chatbubbles-outline' : 'notifications-outline'} />
          <View style={styles.words}>
            <Text variant="strong" numberOfLines={2}>
              {notice.title}
            </Text>
            {Boolean(notice.subtitle) && (
              <Text variant="caption" color="mutedText" numberOfLines={1}>
                {notice.subtitle}
              </Text>
            )}
            <Text variant="note" color="softText" numberOfLines={3}>
              {notice.body}
            </Text>
          </View>
        </Touchable>
        <IconButton
          icon="close"
          label="Dismiss"
          size={20}
          onPress={() => removeNotice(notice.id)}
        />
      </View>
      {notice.isChat && <QuickActions notice={notice} onWriting={onWriting} />}
    </View>
  );
}

/** The quick actions that Android shows below a chat message. */
function QuickActions({ notice, onWriting }: Pick<NoticeCardProps, 'notice' | 'onWriting'>) {
  // Null shows the buttons and any string shows the field. The empty string therefore means a
  // reply that was begun but has no text yet.
  const [reply, setReply] = useState<string | null>(null);
  // One task serves all actions, so while one is running the other buttons and the send button are
  // disabled.
  const task = useTask('This could not be done.');
  // Waits for the action before closing the field, so the typed text stays visible while it is
  // sent. After an action without text, both calls below merely repeat the resting state.
  const run = async (operation: QuickAction, text?: string) => {
    await task.run(() => runQuickAction(notice, operation, text));
    setReply(null);
    onWriting?.(false);
  };
  // Compares with null because "" is falsy: a plain truth test would hide the field as soon as it
  // opened or was emptied.
  if (reply !== null) {
    const send = () => void run('chat_reply', reply);
    return (
      <TextField
        label={`Reply to ${notice.subtitle || notice.title}`}
        autoFocus
        value={reply}
        onChangeText={setReply}
        onSubmitEditing={send}
        right={
          <IconButton
            icon="arrow-up"
            label="Send reply"
            color="accent"
            disabled={task.isBusy || !reply.trim()}
            onPress={send}
          />
        }
      />
    );
  }
  // `onWriting` matters as much as the state: the peek holds the card for as long as it is true,
  // and would otherwise remove it on its timer in the middle of a reply.
  const beginReply = () => {
    setReply('');
    onWriting?.(true);
  };
  // Only the reply button opens the field first; the others run their operation at once.
  return (
    <View style={styles.actions}>
      {quickActions.map(({ operation, label }) => (
        <Button
          key={operation}
          label={label}
          kind="link"
          compact
          disabled={task.isBusy}
          onPress={operation === 'chat_reply' ? beginReply : () => void run(operation)}
        />
      ))}
    </View>
  );
}

/**
 * The negative right margin of `actions` cancels the card's padding, which gives the buttons the
 * full width up to the edge before they wrap.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.small, padding: spacing.snug, borderRadius: radii.large },
  top: { flexDirection: 'row', alignItems: 'flex-start' },
  content: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    borderRadius: radii.medium,
  },
  words: { flex: 1, minWidth: 0 },
  // The labels begin where the words do.
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    marginLeft: 34,
    marginRight: -spacing.snug,
    marginBottom: -spacing.small,
  },
});
