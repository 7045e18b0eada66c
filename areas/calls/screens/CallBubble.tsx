/*
 * Shows the call as a small card in one of three places: a bubble that can be dragged, a fixed
 * card below the banner of a waiting call, or a bar within a page. The card is the same in all
 * three and differs only in how it treats presses. While the bar is mounted it sets a flag in a
 * small shared store, and the bubble then gives way. Neither the bubble nor the bar checks that a
 * call is running, so whoever renders them has to.
 */
import { useEffect } from 'react';
import { Animated, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { VideoView } from '@/platform/calls/VideoView';
import { useAppStore } from '@/store/appStore';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { darkColors, elevation, spacing, ThemeColors } from '@/ui/theme';
import { useDrag } from '@/ui/useDrag';
import { endCall } from '../engine/endCall';
import { mainVideo } from '../layers/mainVideo';
import { callEngine } from '../phone/phoneEngine';
import { CallButton } from './CallButton';
import { CallStatus } from './CallStatus';
import { CallWaitingBanner } from './incoming/CallWaitingBanner';
import { useCallEngine, useContactName } from './useCallEngine';

/** The call, while its person uses the rest of the app. */
export function CallBubble() {
  const { top } = useSafeAreaInsets();
  const isBarSeen = useStore(callBar, ({ isSeen }) => isSeen);
  const isSomebodyWaiting = useAppStore((state) => state.waitingIncomingCall !== null);
  // With the bar on screen and nobody waiting, this is false and nothing is drawn.
  if (!isSomebodyWaiting) return !isBarSeen && <Bubble />;
  // isBarSeen doesn't count here, so the card appears even while the bar is mounted.
  return (
    <View style={[styles.banner, { top: top + spacing.snug }]}>
      <CallWaitingBanner />
      {/* Below the banner, which would cover the bubble and the bar. */}
      <View style={[styles.card, styles.floating]}>
        <CallCard unlessDragged={keepPress} />
      </View>
    </View>
  );
}

/** For a card that stays in its place. */
const keepPress = (press: () => void) => press;

/**
 * Used for both the style and the drag limits, which must agree or the bubble could leave the
 * window.
 */
const size = { width: 245, height: 76 };
const firstTop = 108;

/** Whether the calls' own page shows the call in its place, so that the bubble covers nothing. */
const callBar = createStore(() => ({ isSeen: false }));

/** The call, above the calls' own page. */
export function CallBar() {
  // A single flag and not a count, so it suits one mounted bar at a time.
  useEffect(() => {
    callBar.setState({ isSeen: true });
    // Without this the bubble would stay away after the person leaves the page.
    return () => callBar.setState({ isSeen: false });
  }, []);
  // The card's background is dark in every theme, so its texts need the dark colours as well.
  return (
    <ThemeColors value={darkColors}>
      <View style={[styles.card, styles.bar]}>
        <CallCard unlessDragged={keepPress} />
      </View>
    </ThemeColors>
  );
}

/** Where the person has moved the bubble. It stays there for later calls. */
let offset = { x: 0, y: 0 };

function Bubble() {
  const { width, height } = useWindowDimensions();
  // Distances from the first place, at the top right. Left ends with the bubble's edge at 0. Up
  // ends at 108 - 70 = 38 from the top. In a window 800 high, down is 610: the top comes to 718
  // and the lower edge to 794, which leaves 6.
  const limits = { left: width - size.width - spacing.snug, right: 0, up: 70, down: height - 190 };
  const drag = useDrag(limits, {
    offset,
    keep: (now) => {
      // A plain variable, so writing it renders nothing; the next bubble that mounts starts from
      // it.
      offset = now;
    },
  });
  return (
    <Animated.View
      {...drag.handlers}
      style={[styles.card, styles.floating, styles.bubble, drag.style]}
    >
      <CallCard unlessDragged={drag.unlessDragged} />
    </Animated.View>
  );
}

interface CallCardProps {
  /**
   * Wraps a press handler, so that letting go after a drag needn't count as a press. Cards that
   * can't move pass keepPress, which returns the handler unchanged.
   */
  unlessDragged: (press: () => void) => () => void;
}

function CallCard({ unlessDragged }: CallCardProps) {
  const state = useCallEngine((all) => all);
  const { contact, callState, localVideoTrack } = state;
  // May be the own picture, hence the comparison with localVideoTrack before mirroring. Without a
  // track the avatar is drawn.
  const picture = mainVideo(state);
  const name = useContactName();
  // Disables only the end button; the way back to the call still works.
  const isOver = callState === 'ended' || callState === 'declined';
  // The end button is a sibling of the large pressable area and not inside it, so ending the call
  // doesn't also reopen it.
  return (
    <>
      <Touchable
        accessibilityLabel={`Return to the call with ${name}`}
        onPress={unlessDragged(() => callEngine.store.setState({ isMinimised: false }))}
        style={styles.way}
      >
        <View style={styles.picture}>
          {picture ? (
            <VideoView
              track={picture}
              isMirrored={picture === localVideoTrack && state.cameraFacing === 'front'}
              isOnTop
            />
          ) : (
            <PersonAvatar
              name={name}
              uid={contact?.ovUserId ?? ''}
              avatar={contact?.avatar}
              size={58}
            />
          )}
        </View>
        <View style={styles.words}>
          <Text variant="strong" numberOfLines={1}>
            {name}
          </Text>
          <Text variant="caption" color="softText" numberOfLines={1}>
            <CallStatus variant="caption" />
            {` · ${state.isVideoCall ? 'Video' : 'Audio'}${state.isMuted ? ' · Muted' : ''}`}
          </Text>
        </View>
      </Touchable>
      <View style={styles.end}>
        <CallButton
          icon="call"
          look="end"
          size={44}
          disabled={isOver}
          label="End call"
          onPress={unlessDragged(() => void endCall(callEngine))}
        />
      </View>
    </>
  );
}

/**
 * The numbers depend on each other. The button is 44 wide and 9 from the edge, so it covers 53,
 * and the padding of 55 leaves 2. Its top is (76 - 44) / 2 = 16, and the picture's margin is (76 -
 * 58) / 2 = 9.
 */
const styles = StyleSheet.create({
  bubble: {
    ...size,
    position: 'absolute',
    top: firstTop,
    right: spacing.snug,
  },
  card: { height: size.height, borderRadius: 22, backgroundColor: darkColors.raised },
  floating: { boxShadow: elevation.floating },
  bar: { marginTop: spacing.snug, marginHorizontal: spacing.gutter },
  /** Back to the call. */
  way: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    paddingLeft: 9,
    // Beside the button.
    paddingRight: 55,
    borderRadius: 22,
  },
  picture: { width: 58, height: 58, overflow: 'hidden', borderRadius: 17 },
  words: { flex: 1, minWidth: 0 },
  end: { position: 'absolute', right: 9, top: 16 },
  banner: {
    position: 'absolute',
    left: spacing.snug,
    right: spacing.snug,
    gap: spacing.small,
    pointerEvents: 'box-none',
  },
});
