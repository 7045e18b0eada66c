import { useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { isInForeground } from '@/platform/app/appState';
import { noticeBoard, type ShownNotice } from '@/platform/notifications/noticeBoard';
import { notifications } from '@/platform/notifications/notifications';
import { Button } from '@/ui/Button';
import { CountBadge } from '@/ui/CountBadge';
import { Icon } from '@/ui/Icon';
import { Sheet } from '@/ui/Sheet';
import { Touchable } from '@/ui/Touchable';
import { elevation, motion, radii, spacing, useColors } from '@/ui/theme';
import { useGlide } from '@/ui/useGlide';
import { NoticeCard } from './NoticeCard';

const peekTime = 6000;

/**
 * Replaces the phone's notifications in a browser. A new one shows for a moment; the handle at the
 * side opens all.
 */
export function NotificationTray() {
  const notices = useStore(noticeBoard, (board) => board.notices);
  const [isOpen, setOpen] = useState(false);
  const { peeking, hold } = usePeeking(notices);
  const close = () => setOpen(false);
  return (
    <>
      {peeking && !isOpen && <Peek key={peeking.id} notice={peeking} onWriting={hold} />}
      {!peeking && !isOpen && notices.length > 0 && (
        <Handle count={notices.length} onPress={() => setOpen(true)} />
      )}
      <Sheet visible={isOpen && notices.length > 0} title="Notifications" onClose={close}>
        {notices.map((notice) => (
          <NoticeCard key={notice.id} notice={notice} onOpen={close} />
        ))}
        <Button label="Clear all" kind="link" onPress={() => void notifications.dismissAll()} />
      </Sheet>
    </>
  );
}

/** Shows the newest notification for a moment, or longer while the person replies to it. */
function usePeeking(notices: readonly ShownNotice[]) {
  // Remembers the time: after a dismissal an older one is the newest, but must not show again.
  const [seenUntil, setSeenUntil] = useState(0);
  const [heldId, setHeldId] = useState('');
  const held = notices.find(({ id }) => id === heldId);
  const newest = notices[0];
  const isHeld = held !== undefined;
  const shownAt = newest?.shownAt ?? 0;
  useEffect(() => {
    if (!shownAt || isHeld) return undefined;
    // Don't show what arrived while the page was hidden.
    const timer = setTimeout(() => setSeenUntil(shownAt), isInForeground() ? peekTime : 0);
    return () => clearTimeout(timer);
  }, [shownAt, isHeld]);
  const peeking = held ?? (shownAt > seenUntil ? newest : undefined);
  const hold = (isWriting: boolean) => setHeldId((isWriting && peeking?.id) || '');
  return { peeking, hold };
}

interface PeekProps {
  notice: ShownNotice;
  onWriting: (isWriting: boolean) => void;
}

function Peek({ notice, onWriting }: PeekProps) {
  const shown = useGlide(1, motion.move, 0);
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [-80, 0] });
  return (
    <Animated.View style={[styles.peek, { opacity: shown, transform: [{ translateY }] }]}>
      <NoticeCard notice={notice} onWriting={onWriting} />
    </Animated.View>
  );
}

interface HandleProps {
  count: number;
  onPress: () => void;
}

function Handle({ count, onPress }: HandleProps) {
  const { raised } = useColors();
  return (
    <Touchable
      accessibilityLabel={`Notification tray: ${count}`}
      hitSlop={spacing.small}
      onPress={onPress}
      style={[styles.handle, { backgroundColor: raised }]}
    >
      <Icon name="notifications" size={14} color="softText" />
      <CountBadge count={count} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  peek: {
    position: 'absolute',
    top: spacing.small,
    left: spacing.small,
    right: spacing.small,
    marginHorizontal: 'auto',
    maxWidth: 480,
    borderRadius: radii.large,
    boxShadow: elevation.floating,
  },
  handle: {
    position: 'absolute',
    top: '45%',
    right: 0,
    alignItems: 'center',
    gap: spacing.tiny,
    padding: spacing.tiny,
    borderTopLeftRadius: radii.medium,
    borderBottomLeftRadius: radii.medium,
    boxShadow: elevation.floating,
  },
});
