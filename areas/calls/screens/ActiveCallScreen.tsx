import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { VideoView } from '@/platform/calls/VideoView';
import { Overlay } from '@/ui/Overlay';
import { Rings } from '@/ui/Rings';
import { Text } from '@/ui/Text';
import { column, darkColors, radii, spacing, ThemeColors } from '@/ui/theme';
import { CallControls } from './CallControls';
import { CallStatus } from './CallStatus';
import { CallWaitingBanner } from './CallWaitingBanner';
import { useCallEngine } from './useCallEngine';

/** Shows the current call, from pressing a button until its end has been shown. */
export function ActiveCallScreen() {
  const isShown = useCallEngine((state) => state.callState !== 'idle');
  // Overlays that mount later are on top.
  if (!isShown) return null;
  return (
    <Overlay aria-label="Call" animationType="fade">
      <ThemeColors value={darkColors}>
        <CallSurface />
      </ThemeColors>
    </Overlay>
  );
}

function CallSurface() {
  const { top, bottom } = useSafeAreaInsets();
  const picture = useCallEngine(({ callParticipants }) =>
    callParticipants.map(({ camera, screen }) => screen ?? camera).find(Boolean),
  );
  const ownPicture = useCallEngine((state) => state.localVideoTrack);
  const notice = useCallEngine((state) => state.participantNotice);
  // Callers see themselves until somebody answers.
  const isWaiting = useCallEngine(
    ({ callRole, callState }) => callRole === 'caller' && callState !== 'connected',
  );
  const background = picture ?? (isWaiting ? ownPicture : null);
  return (
    <View style={styles.surface}>
      {background && (
        <View style={StyleSheet.absoluteFill}>
          <VideoView track={background} isMirrored={!picture} />
        </View>
      )}
      <View
        style={[
          styles.content,
          { paddingTop: top + spacing.snug, paddingBottom: bottom + spacing.large },
        ]}
      >
        {background ? <NamePlate /> : <Person />}
        <View style={styles.space}>
          {ownPicture && background !== ownPicture && (
            <View style={[styles.own, background ? styles.atTop : styles.atBottom]}>
              <VideoView track={ownPicture} isMirrored isOnTop />
            </View>
          )}
        </View>
        {notice && (
          <Text variant="note" accessibilityLiveRegion="polite" style={styles.notice}>
            {notice.text}
          </Text>
        )}
        <CallControls />
      </View>
      <View style={[styles.banner, { top: top + spacing.snug }]}>
        <CallWaitingBanner />
      </View>
    </View>
  );
}

const nameOf = (contact: { name?: string } | null) => contact?.name || 'Orvanta Call';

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

const NamePlate = () => (
  <View style={styles.plate}>
    <Text variant="strong" numberOfLines={1}>
      {useCallEngine((state) => nameOf(state.contact))}
    </Text>
    <CallStatus variant="caption" />
  </View>
);

/** Keeps text readable on any video. */
const glass = 'rgba(8,15,30,0.78)';

const styles = StyleSheet.create({
  surface: { flex: 1, overflow: 'hidden', backgroundColor: darkColors.background },
  content: { flex: 1, ...column, gap: spacing.snug, paddingHorizontal: spacing.snug },
  person: { flex: 4, alignItems: 'center', justifyContent: 'center' },
  rings: { height: 230, justifyContent: 'center' },
  name: { marginTop: spacing.gutter, marginBottom: spacing.tiny, textAlign: 'center' },
  plate: {
    alignSelf: 'flex-start',
    maxWidth: '66%',
    minHeight: 44,
    justifyContent: 'center',
    paddingVertical: spacing.tiny,
    paddingHorizontal: spacing.medium,
    borderRadius: radii.large,
    backgroundColor: glass,
  },
  own: {
    position: 'absolute',
    right: 0,
    width: 104,
    height: 150,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.18)',
    borderRadius: radii.bubble,
    backgroundColor: darkColors.surface,
  },
  atTop: { top: 0 },
  /** Beside the name, as the avatar is above. */
  atBottom: { bottom: 0 },
  space: { flex: 1 },
  banner: { position: 'absolute', left: spacing.snug, right: spacing.snug },
  notice: {
    alignSelf: 'center',
    paddingVertical: spacing.small,
    paddingHorizontal: spacing.medium,
    overflow: 'hidden',
    borderRadius: radii.large,
    textAlign: 'center',
    backgroundColor: glass,
  },
});
