/*
 * Draws the current call over the rest of the app. The outer component decides only whether the
 * overlay exists; the surface inside it reads the engine's state and chooses which track fills the
 * background, which goes into the small preview and whether the controls may hide. Without a
 * background the person's picture and name take its place. Minimising writes a flag into the
 * engine's store, which removes the overlay, so an open panel and swapped pictures are forgotten
 * when the person comes back.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { VideoView } from '@/platform/calls/VideoView';
import { Overlay } from '@/ui/Overlay';
import { Rings } from '@/ui/Rings';
import { Text } from '@/ui/Text';
import { column, darkColors, radii, sizes, spacing, ThemeColors } from '@/ui/theme';
import { callEngine } from '../phone/phoneEngine';
import { CallButton } from './CallButton';
import { CallControls } from './CallControls';
import { CallNotices } from './CallNotices';
import { type CallPanel, CallPanels } from './CallPanels';
import { CallStatus } from './CallStatus';
import { CallWaitingBanner } from './CallWaitingBanner';
import { glass } from './callColors';
import { OwnPreview } from './OwnPreview';
import { useCallEngine } from './useCallEngine';
import { useHiding } from './useHiding';

/** The call continues in a bubble. */
const minimise = () => callEngine.store.setState({ isMinimised: true });

/** Shows the current call, from pressing a button until its end has been shown. */
export function ActiveCallScreen() {
  // 'ended' and 'declined' also count as shown; only 'idle' or minimising removes the screen.
  const isShown = useCallEngine(
    ({ callState, isMinimised }) => callState !== 'idle' && !isMinimised,
  );
  // Overlays that mount later are on top.
  if (!isShown) return null;
  return (
    <Overlay aria-label="Call" animationType="fade" onRequestClose={minimise}>
      <ThemeColors value={darkColors}>
        <CallSurface />
      </ThemeColors>
    </Overlay>
  );
}

/**
 * A component of its own, so that its hooks run only while the overlay is open and its local state
 * starts afresh each time.
 */
function CallSurface() {
  const { top, bottom } = useSafeAreaInsets();
  const [panel, setPanel] = useState<CallPanel | null>(null);
  // Only a wish: it stays true while swapping is impossible, for example during a shared screen,
  // and applies again afterwards.
  const [isSwapped, setSwapped] = useState(false);
  const { isVideoCall, callParticipants, localVideoTrack, callRole, callState, cameraFacing } =
    useCallEngine((state) => state);
  const isConnected = callState === 'connected';
  // The first shared screen wins if several people share one. It is shown in audio calls too,
  // since isVideoCall isn't checked here.
  const screen = callParticipants.find((person) => person.screen)?.screen ?? null;
  const camera = isVideoCall ? callParticipants.find((person) => person.camera)?.camera : null;
  // Callers see themselves until somebody answers.
  const isWaiting = callRole === 'caller' && !isConnected;
  // Swapping needs both pictures. A shared screen keeps the background, so a press on the preview
  // then only brings back the controls.
  const canSwap = Boolean(camera && localVideoTrack && !screen);
  // True for a caller whose call still rings in a video call: camera is empty, so the own picture
  // fills the background and the preview has nothing to show. Once connected, only a swap makes it
  // true.
  const showsOwn = (canSwap && isSwapped) || (isWaiting && !camera);
  // Screen first, then the own or the other camera. If the chosen track is missing, the background
  // stays empty and Person is drawn instead.
  const background = screen ?? (showsOwn ? localVideoTrack : camera);
  // The counterpart of the background. During a shared screen in a connected call this is the own
  // picture, and the other person's camera isn't drawn.
  const preview = showsOwn ? camera : localVideoTrack;
  // Applies to the own track alone, so both places below compare their track with localVideoTrack
  // first; after a swap the mirroring moves along with it.
  const isMirrored = cameraFacing === 'front';
  // The controls may hide only in a connected call with a background and no open panel. The
  // pressable area that brings them back exists only together with the background, so without one
  // they must stay.
  const [areControlsShown, showControls] = useHiding(isConnected && Boolean(background) && !panel);
  // The order matters: the pressable area lies above the video but below the content, whose empty
  // parts let presses through. The key of OwnPreview changes when a background appears or goes, so
  // React mounts a new one for the new place instead of keeping the old one's state.
  return (
    <View style={styles.surface}>
      {background && (
        <View style={StyleSheet.absoluteFill}>
          <VideoView
            track={background}
            isMirrored={background === localVideoTrack && isMirrored}
            fit={background === screen ? 'contain' : 'cover'}
          />
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Show call controls"
            onPress={showControls}
            style={StyleSheet.absoluteFill}
          />
        </View>
      )}
      <View
        style={[
          styles.content,
          { paddingTop: top + spacing.snug, paddingBottom: bottom + spacing.large },
        ]}
      >
        <View style={[styles.bar, !areControlsShown && styles.hidden]}>
          {background ? <NamePlate /> : <View />}
          <CallButton icon="chevron-down" label="Minimise" size={sizes.touch} onPress={minimise} />
        </View>
        {!background && <Person />}
        <View style={styles.space}>
          {preview && (
            <OwnPreview
              key={background ? 'above video' : 'beside the name'}
              track={preview}
              isMirrored={preview === localVideoTrack && isMirrored}
              top={background ? top + 68 : null}
              onPress={() => (canSwap ? setSwapped(!isSwapped) : showControls())}
            />
          )}
        </View>
        <CallNotices />
        <View style={!areControlsShown && styles.hidden}>
          <CallControls onMore={() => setPanel('more')} onAudio={() => setPanel('audio')} />
        </View>
      </View>
      <View style={[styles.banner, { top: top + spacing.snug }]}>
        <CallWaitingBanner />
      </View>
      <CallPanels open={panel} onOpen={setPanel} />
    </View>
  );
}

/**
 * An empty name gets the fallback too, which ?? would let through.
 */
const nameOf = (contact: { name?: string } | null) => contact?.name || 'Orvanta Call';

/**
 * Its flex of 4 against 1 for the space below gives it four fifths of the free height: 400 of 500,
 * for example. With a background it is absent and the space takes everything.
 */
function Person() {
  const contact = useCallEngine((state) => state.contact);
  const isCalling = useCallEngine(({ callState }) => ['calling', 'ringing'].includes(callState));
  return (
    <View style={styles.person}>
      <View style={styles.rings}>
        <Rings areBreathing={isCalling} />
        <PersonAvatar
          name={nameOf(contact)}
          uid={contact?.ovUserId ?? ''}
          avatar={contact?.avatar}
          size={142}
        />
      </View>
      <Text variant="display" numberOfLines={2} style={styles.name}>
        {nameOf(contact)}
      </Text>
      <CallStatus variant="body" />
    </View>
  );
}

/**
 * Stands in for Person above a video. The hook inside the markup is allowed because it runs on
 * every render; it must not become conditional.
 */
const NamePlate = () => (
  <View style={styles.plate}>
    <Text variant="strong" numberOfLines={1}>
      {useCallEngine((state) => nameOf(state.contact))}
    </Text>
    <CallStatus variant="caption" />
  </View>
);

/**
 * Hidden parts keep their room, so nothing jumps when the controls return, and they take no
 * presses, so these reach the video.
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
  bar: { flexDirection: 'row', justifyContent: 'space-between', pointerEvents: 'box-none' },
  hidden: { opacity: 0, pointerEvents: 'none' },
  person: { flex: 4, alignItems: 'center', justifyContent: 'center' },
  rings: { height: 230, justifyContent: 'center' },
  name: { marginTop: spacing.gutter, marginBottom: spacing.tiny, textAlign: 'center' },
  plate: {
    maxWidth: '66%',
    minHeight: 44,
    justifyContent: 'center',
    paddingVertical: spacing.tiny,
    paddingHorizontal: spacing.medium,
    borderRadius: radii.large,
    backgroundColor: glass,
  },
  space: { flex: 1, pointerEvents: 'box-none' },
  banner: {
    position: 'absolute',
    left: spacing.snug,
    right: spacing.snug,
    pointerEvents: 'box-none',
  },
});
