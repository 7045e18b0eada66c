/*
 * Covers the app while a call rings, and offers to answer, decline or reply by message. The call
 * comes from the app store, and the screen hides once the call engine has taken on the same call
 * id. Audio and video calls share one frame: a video call adds the own camera behind it and a way
 * to answer without the camera. The caller's part gets the height that the reply panel and the
 * buttons leave, and shows less the smaller that height is.
 */
import { useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import type { CallRecord } from '@/contract/calls';
import { VideoView } from '@/platform/calls/VideoView';
import { useSecondsUntil } from '@/server/useSecondsUntil';
import { useAppStore } from '@/store/appStore';
import { Icon } from '@/ui/Icon';
import { KeyboardSpace } from '@/ui/KeyboardSpace';
import { Overlay } from '@/ui/Overlay';
import { Rings } from '@/ui/Rings';
import { Text } from '@/ui/Text';
import { column, darkColors, radii, sizes, spacing, ThemeColors } from '@/ui/theme';
import { answerCall } from '../../incoming/answerCall';
import { declineCall } from '../../incoming/turnAway';
import { callerOf } from '../../records/callRecord';
import { BrandBadge, CallBrand } from '../CallBrand';
import { CallButton } from '../CallButton';
import { glass } from '../callColors';
import { SoundBars } from '../SoundBars';
import { useCallEngine } from '../useCallEngine';
import { IncomingCallReply } from './IncomingCallReply';
import { useCameraPreview } from './useCameraPreview';

/** Shows while a call rings. Returns if answering fails. */
export function IncomingCallScreen() {
  const call = useAppStore((state) => state.incomingCall);
  // Without a ringing call this compares with undefined. The result does not matter then, as the
  // missing call alone makes the screen return null.
  const isAnswering = useCallEngine((state) => state.callId === call?.callId);
  // Overlays that mount later are on top.
  if (!call || isAnswering) return null;
  // The key mounts everything anew for another call, so that no measured height or reply draft is
  // left from the one before.
  return (
    <Overlay
      key={call.callId}
      aria-label={`Incoming ${call.isVideo ? 'video' : 'audio'} call from ${nameOf(call)}`}
      animationType="fade"
    >
      <ThemeColors value={darkColors}>
        <RingingCall call={call} />
      </ThemeColors>
    </Overlay>
  );
}

function RingingCall({ call }: { call: CallRecord }) {
  const { top, bottom } = useSafeAreaInsets();
  // Adds the screen's own margins to the safe area, so content stays clear of system bars and
  // cutouts.
  const insets = { paddingTop: top + spacing.medium, paddingBottom: bottom + spacing.large };
  // The capital letter is needed: JSX takes a lower-case name for a built-in element.
  const Caller = call.isVideo ? VideoCaller : AudioCaller;
  // The camera comes first and fills the surface, so the content rendered after it lies on top.
  return (
    <KeyboardSpace style={styles.surface}>
      {call.isVideo && <OwnCamera />}
      <View style={[styles.content, insets]}>
        <Caller call={call} />
        <IncomingCallReply call={call} />
        <Answers call={call} />
      </View>
    </KeyboardSpace>
  );
}

/** Larger letters would reach into the picture and the buttons. */
const maxScale = 1.3;

/**
 * An empty name is replaced too, not only a missing one.
 */
const nameOf = (call: CallRecord) => callerOf(call).name || 'Unknown';

/** Who calls a group. */
const hostOf = ({ groupId, fromName }: CallRecord) => (groupId ? `${fromName} · ` : '');

/** In points, from which on a caller's picture fits, a small one, or only the name. */
const heights = { full: 420, small: 300, name: 90 };

/** The space that the reply panel and the keyboard leave: little on small phones. */
function useHeight(): [number, (event: LayoutChangeEvent) => void] {
  // Starts as full, so the first render shows the large picture until the layout has been
  // measured.
  const [height, setHeight] = useState(heights.full);
  return [height, ({ nativeEvent }) => setHeight(nativeEvent.layout.height)];
}

function AudioCaller({ call }: { call: CallRecord }) {
  const seconds = useSecondsUntil(Number(call.expiresAt));
  const [height, measure] = useHeight();
  // From 420 on, the large picture and the sound bars show; from 300 to 419 a smaller picture
  // without bars; from 90 to 299 only the words. Below 90 the block turns transparent but stays
  // mounted, so it is still measured and comes back when the keyboard closes.
  const isFull = height >= heights.full;
  return (
    <>
      <CallBrand left={<BrandBadge icon="chevron-back" />} />
      <View style={[styles.caller, height < heights.name && styles.covered]} onLayout={measure}>
        {height >= heights.small && (
          <View style={isFull ? styles.rings : styles.smallRings}>
            <Rings areBreathing />
            <PersonAvatar
              name={nameOf(call)}
              uid={callerOf(call).ovUserId}
              avatar={callerOf(call).avatar}
              size={isFull ? 142 : 104}
            />
          </View>
        )}
        <Text
          variant="display"
          numberOfLines={2}
          maxFontSizeMultiplier={maxScale}
          accessibilityLiveRegion="assertive"
          style={styles.name}
        >
          {nameOf(call)}
        </Text>
        <Text color="mutedText" style={styles.centered}>
          {`${hostOf(call)}Incoming audio call…`}
        </Text>
        {isFull && <SoundBars />}
        <Text variant="label" color="softText">{`${seconds}s remaining`}</Text>
      </View>
    </>
  );
}

function VideoCaller({ call }: { call: CallRecord }) {
  const seconds = useSecondsUntil(Number(call.expiresAt));
  const [height, measure] = useHeight();
  // From 90 to 179 the top line goes, and with it the name of who calls a group, while the
  // caller's name shrinks to one line. Below 90 the plate is transparent. The outer view is
  // measured, not the plate, so a smaller plate does not change the height that decided on it.
  const isLow = height < 180;
  return (
    <View style={[styles.videoCaller, isLow && styles.atTop]} onLayout={measure}>
      <View style={[styles.plate, height < heights.name && styles.covered]}>
        {!isLow && (
          <Text
            variant="overline"
            color="softText"
            maxFontSizeMultiplier={maxScale}
            style={styles.centered}
          >
            {`${hostOf(call)}Orvanta incoming video call`}
          </Text>
        )}
        <Text
          variant={isLow ? 'heading' : 'display'}
          numberOfLines={isLow ? 1 : 2}
          maxFontSizeMultiplier={maxScale}
          accessibilityLiveRegion="assertive"
          style={styles.centered}
        >
          {nameOf(call)}
        </Text>
        <Text
          variant="label"
          color="softText"
          maxFontSizeMultiplier={maxScale}
          style={styles.centered}
        >
          {`${seconds}s remaining · accept with camera on/off`}
        </Text>
      </View>
    </View>
  );
}

/** A preview of this phone's camera. */
function OwnCamera() {
  const { track, isPermitted } = useCameraPreview(true);
  // Used only while there is no track. It tells a camera that is still starting from one that
  // lacks permission.
  const waiting = isPermitted
    ? 'Starting live camera preview…'
    : 'Camera preview waiting for permission';
  // The shade is rendered last, so it darkens the picture and the placeholder alike and the light
  // words above stand out.
  return (
    <View style={StyleSheet.absoluteFill}>
      {track ? (
        <VideoView track={track} isMirrored />
      ) : (
        <View style={styles.noCamera}>
          <Icon name="videocam-off-outline" size={32} color="mutedText" />
          <Text
            variant="note"
            color="softText"
            maxFontSizeMultiplier={maxScale}
            style={styles.centered}
          >
            {waiting}
          </Text>
        </View>
      )}
      <View style={[StyleSheet.absoluteFill, styles.shade]} />
    </View>
  );
}

function Answers({ call }: { call: CallRecord }) {
  const decline = () => void declineCall(call);
  // The outer function fixes the camera choice at render, and the inner one runs on the press. The
  // answer button of an audio call passes true as well, so the flag alone does not mean that a
  // video call is answered.
  const answer = (withCamera: boolean) => () => void answerCall(call, withCamera);
  const size = sizes.callButton;
  // A video call has three buttons, on a plate of their own because the camera's picture lies
  // behind them; an audio call has two on the plain background.
  return (
    <View style={[styles.answers, call.isVideo && styles.deck]}>
      <CallButton showsLabel look="end" icon="call" size={size} label="Decline" onPress={decline} />
      {call.isVideo && (
        <CallButton
          showsLabel
          look="quiet"
          icon="videocam-off"
          size={size}
          label="Camera off"
          onPress={answer(false)}
        />
      )}
      <CallButton
        showsLabel
        look="answer"
        icon={call.isVideo ? 'videocam' : 'call'}
        size={size}
        label="Answer"
        onPress={answer(true)}
      />
    </View>
  );
}

/**
 * Both caller styles need flex: 1. It gives them the space that is left, whatever they contain;
 * without it their height would follow their content, and hiding a part would change the very
 * height that decides what to hide.
 */
const styles = StyleSheet.create({
  surface: { flex: 1, overflow: 'hidden', backgroundColor: darkColors.background },
  content: { flex: 1, ...column, paddingHorizontal: spacing.gutter },
  caller: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  videoCaller: { flex: 1, alignItems: 'center', paddingTop: spacing.large },
  atTop: { paddingTop: 0 },
  /** The keyboard leaves only the reply panel. */
  covered: { opacity: 0 },
  /** Keeps the words readable above a bright picture. */
  plate: {
    gap: spacing.small,
    paddingVertical: spacing.medium,
    paddingHorizontal: spacing.gutter,
    borderRadius: radii.large,
    backgroundColor: glass,
  },
  deck: {
    paddingVertical: spacing.medium,
    borderRadius: radii.large,
    backgroundColor: glass,
  },
  rings: { height: 230, justifyContent: 'center' },
  smallRings: { height: 160, justifyContent: 'center' },
  name: { marginTop: spacing.gutter, marginBottom: spacing.tiny, textAlign: 'center' },
  centered: { textAlign: 'center' },
  noCamera: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.small },
  shade: { backgroundColor: 'rgba(0,0,0,0.26)' },
  answers: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    marginTop: spacing.large,
    paddingHorizontal: spacing.large,
  },
});
