/*
 * Lays out the full screen of a call: a stage with video, a group grid or the person, and above it
 * the controls, notices and panels. `callLayout` decides from the engine's state what fills the
 * stage and what goes into the small preview, while this component keeps only matters of display,
 * such as the open panel, the swap and full screen. Over video the controls can hide, and a press
 * on the picture brings them back. The buttons act on the engine, whose new state then comes back
 * through `useCallEngine`.
 */
import { StatusBar } from 'expo-status-bar';
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { VideoView } from '@/platform/calls/VideoView';
import { Overlay } from '@/ui/Overlay';
import { Text } from '@/ui/Text';
import { column, darkColors, radii, sizes, spacing, ThemeColors } from '@/ui/theme';
import { minimiseCall } from '../../layers/callWindow';
import { callEngine } from '../../phone/phoneEngine';
import { CallBrand } from '../CallBrand';
import { CallButton } from '../CallButton';
import { CallStatus } from '../CallStatus';
import { glass } from '../callColors';
import { CallWaitingBanner } from '../incoming/CallWaitingBanner';
import { useCallEngine, useContactName } from '../useCallEngine';
import { CallControls } from './CallControls';
import { CallNotices } from './CallNotices';
import { CallPanels } from './CallPanels';
import { CapacityBadge } from './CapacityBadge';
import { callLayout } from './callLayout';
import { GroupGrid } from './GroupGrid';
import { OwnPreview } from './OwnPreview';
import { PersonStage } from './PersonStage';
import type { CallPanel } from './panels/MoreActions';
import { useFullScreen } from './useFullScreen';
import { useHiding } from './useHiding';

/** The call continues in a bubble. */
const minimise = () => callEngine.store.setState({ isMinimised: true });

/** Shows the current call, from pressing a button until its end has been shown. */
export function ActiveCallScreen() {
  const { top, bottom } = useSafeAreaInsets();
  // Held here and not in `CallPanels`, because an open panel also keeps the controls from hiding.
  const [panel, setPanel] = useState<CallPanel | null>(null);
  // Only a wish. `callLayout` gets it along with the state and decides which track is large, and
  // `canSwap` tells whether a press on the preview may change it.
  const [isSwapped, setSwapped] = useState(false);
  // Zero until the controls have been laid out, then their measured height, which depends on
  // labels and text size.
  const [deckHeight, setDeckHeight] = useState(0);
  // Used twice, as the padding below the controls and in the room the grid leaves for them. With
  // controls 150 high and 50 here, the grid ends 200 above the edge. Both uses have to stay the
  // same, or the last row slips under the controls.
  const belowDeck = bottom + spacing.large;
  const state = useCallEngine((all) => all);
  const { stage, large, small, canSwap } = callLayout(state, isSwapped);
  const isConnected = state.callState === 'connected';
  // The grid has no large track of its own. Below, video without `large` therefore means the grid.
  const hasVideo = large !== null || stage === 'grid';
  const isOwnMirrored = state.cameraFacing === 'front';
  // Full screen is offered only during a connected video call, under the same condition as its
  // button.
  const [isFull, setFull] = useFullScreen(isConnected && state.isVideoCall);
  // Hiding needs a picture, because the pressable area that brings the controls back exists only
  // above video. On an audio call hidden controls could not be recovered.
  const [areControlsShown, showControls] = useHiding(isConnected && hasVideo && !panel);
  // Made once and placed in one of two spots: in the bar above video, or beside the brand when
  // there is none.
  const minimiseButton = (
    <CallButton
      icon="chevron-down"
      look={hasVideo ? 'glass' : 'plain'}
      label="Minimise"
      size={sizes.touch}
      onPress={() => void minimiseCall(callEngine)}
    />
  );
  // The back action goes in two steps, first out of full screen and then into the bubble, and it
  // never ends the call. Later children lie on top: the pressable area covers the video, and the
  // content above it lets presses through wherever it has no button. The preview's key changes
  // with `hasVideo`, so it mounts anew in its other place instead of carrying its position over.
  // Pressing the preview swaps the pictures if that is possible and otherwise just shows the
  // controls.
  return (
    <Overlay
      aria-label="Call"
      animationType="fade"
      onRequestClose={isFull ? () => setFull(false) : minimise}
    >
      <ThemeColors value={darkColors}>
        <View style={styles.surface}>
          <StatusBar hidden={isFull} />
          {hasVideo && (
            <View style={StyleSheet.absoluteFill}>
              {large ? (
                <VideoView
                  track={large}
                  isMirrored={stage === 'ownCamera' && isOwnMirrored}
                  fit={stage === 'sharedScreen' ? 'contain' : 'cover'}
                />
              ) : (
                <View
                  style={[
                    styles.grid,
                    areControlsShown && { paddingBottom: deckHeight + belowDeck },
                  ]}
                >
                  <GroupGrid />
                </View>
              )}
              <Pressable
                accessibilityRole="button"
                accessibilityLabel="Show call controls"
                onPress={showControls}
                style={StyleSheet.absoluteFill}
              />
            </View>
          )}
          <View
            style={[styles.content, { paddingTop: top + spacing.snug, paddingBottom: belowDeck }]}
          >
            {hasVideo ? (
              <View style={[styles.bar, !areControlsShown && styles.hidden]}>
                <NamePlate />
                {isConnected && state.isVideoCall && (
                  <CallButton
                    icon={isFull ? 'contract' : 'expand'}
                    look="glass"
                    label={isFull ? 'Exit full screen' : 'Enter full screen'}
                    size={sizes.touch}
                    onPress={() => setFull(!isFull)}
                  />
                )}
                {minimiseButton}
              </View>
            ) : (
              <>
                <CallBrand left={minimiseButton} />
                <PersonStage isJoining={stage === 'joining'} />
              </>
            )}
            {(hasVideo || small) && (
              <View style={styles.space}>
                {small && (
                  <OwnPreview
                    key={hasVideo ? 'above video' : 'beside the name'}
                    track={small}
                    isMirrored={stage !== 'ownCamera' && isOwnMirrored}
                    top={hasVideo ? top + 68 : null}
                    onPress={() => (canSwap ? setSwapped(!isSwapped) : showControls())}
                  />
                )}
              </View>
            )}
            <View style={styles.notices}>
              <CallNotices />
            </View>
            <View
              onLayout={({ nativeEvent }) => setDeckHeight(nativeEvent.layout.height)}
              style={!areControlsShown && styles.hidden}
            >
              <CallControls onMore={() => setPanel('more')} onAudio={() => setPanel('audio')} />
            </View>
          </View>
          {hasVideo && (
            <View style={[styles.banner, { top: top + 68 }]}>
              <CapacityBadge />
            </View>
          )}
          <View style={[styles.banner, { top: top + spacing.snug }]}>
            <CallWaitingBanner />
          </View>
          <CallPanels open={panel} onOpen={setPanel} />
        </View>
      </ThemeColors>
    </Overlay>
  );
}

/**
 * The limited text scaling keeps the plate from crowding out the buttons in the same bar when the
 * system's font is large.
 */
const NamePlate = () => (
  <View style={styles.plate}>
    <Text variant="strong" numberOfLines={1} maxFontSizeMultiplier={1.2}>
      {useContactName()}
    </Text>
    <CallStatus variant="caption" numberOfLines={1} maxFontSizeMultiplier={1.2} />
  </View>
);

/**
 * `hidden` makes things transparent instead of unmounting them. The controls keep their measured
 * height and nothing shifts when they return, while presses fall through to the video. The offset
 * of 68 in the screen above places the preview and the badge below the bar: with an inset of 47
 * they start at 115.
 */
const styles = StyleSheet.create({
  surface: { flex: 1, overflow: 'hidden', backgroundColor: darkColors.background },
  content: {
    flex: 1,
    ...column,
    gap: spacing.snug,
    paddingHorizontal: spacing.snug,
    // Presses beside the buttons reach the video.
    pointerEvents: 'box-none',
  },
  bar: { flexDirection: 'row', gap: spacing.small, pointerEvents: 'box-none' },
  hidden: { opacity: 0, pointerEvents: 'none' },
  plate: {
    flexShrink: 1,
    marginRight: 'auto',
    minHeight: 44,
    justifyContent: 'center',
    paddingVertical: spacing.tiny,
    paddingHorizontal: spacing.medium,
    borderRadius: radii.large,
    backgroundColor: glass,
  },
  /** Above the controls, which would cover the faces of the last row. */
  grid: { flex: 1 },
  notices: {
    // One line of text appears without moving anything.
    minHeight: 36,
    gap: spacing.small,
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
  space: { flex: 1, pointerEvents: 'box-none' },
  banner: {
    position: 'absolute',
    left: spacing.snug,
    right: spacing.snug,
    pointerEvents: 'box-none',
  },
});
