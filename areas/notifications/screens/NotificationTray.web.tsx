import { useEffect } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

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

interface TrayState {
  isOpen: boolean;
  /** After a dismissal an older notification is the newest, but must not show again. */
  seenUntil: number;
  /** The person replies to it. */
  heldId: string;
}

const tray = createStore<TrayState>(() => ({ isOpen: false, seenUntil: 0, heldId: '' }));

/**
 * Replaces the phone's notifications in a browser. `NotificationPeek` shows a new one for a moment;
 * the handle at the side opens all.
 */
export function NotificationTray() {
  const notices = useStore(noticeBoard, (board) => board.notices);
  const isOpen = useStore(tray, (state) => state.isOpen);
  const setOpen = (willOpen: boolean) => tray.setState({ isOpen: willOpen });
  const peeking = usePeeking();
  const close = () => setOpen(false);
  return (
    <>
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

function usePeeking(): ShownNotice | undefined {
  const notices = useStore(noticeBoard, (board) => board.notices);
  const { isOpen, seenUntil, heldId } = useStore(tray);
  if (isOpen) return undefined;
  const held = notices.find(({ id }) => id === heldId);
  return held ?? notices.slice(0, 1).find(({ shownAt }) => shownAt > seenUntil);
}

/**
 * Shows the newest notification for a moment, or longer while the person replies to it. Belongs above
 * all overlays, as messages also arrive during a call.
 */
export function NotificationPeek() {
  const peeking = usePeeking();
  const isHeld = useStore(tray, ({ heldId }) => heldId !== '' && heldId === peeking?.id);
  const shownAt = useStore(noticeBoard, ({ notices }) => notices[0]?.shownAt ?? 0);
  useEffect(() => {
    if (!shownAt || isHeld) return undefined;
    // Don't show what arrived while the page was hidden.
    const see = () => tray.setState({ seenUntil: shownAt });
    const timer = setTimeout(see, isInForeground() ? peekTime : 0);
    return () => clearTimeout(timer);
  }, [shownAt, isHeld]);
  if (!peeking) return null;
  const hold = (isWriting: boolean) => tray.setState({ heldId: isWriting ? peeking.id : '' });
  return <Peek key={peeking.id} notice={peeking} onWriting={hold} />;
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
      hitSlop={spacing.snug}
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
    paddingVertical: spacing.small,
    // No wider than the count, which leaves the ticks of messages free.
    borderTopLeftRadius: radii.tile,
    borderBottomLeftRadius: radii.tile,
    boxShadow: elevation.floating,
  },
});
