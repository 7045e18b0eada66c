/*
 * Renders the notices and request cards of a call from the shared engine state. Until the call is
 * connected, the participant notice is the sole thing it can show; after that, several notices,
 * captions and cards can appear together, in a fixed order. Text that only informs goes through
 * Notice, and whatever needs an answer goes through Card with buttons. The buttons call engine
 * controls and keep no local state, so a card goes away once the engine state no longer meets its
 * condition.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import type { RoomPerson } from '@/platform/calls/mediaRoom.types';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { darkColors, radii, spacing } from '@/ui/theme';
import { respondToVideoUpgrade, toggleScreenShare } from '../../engine/controls';
import { isWeak } from '../../engine/health/notices';
import { callEngine } from '../../phone/phoneEngine';
import { glass } from '../callColors';
import { useCallEngine } from '../useCallEngine';

/** What happens in the call, and what the other person asks for. */
export function CallNotices() {
  // The selector returns the whole state, and fields that aren't named here are read from `state`.
  const { callState, contact, callParticipants, participantNotice, ...state } = useCallEngine(
    (all) => all,
  );
  // Without a notice this returns the empty value itself, which React renders as nothing.
  if (callState !== 'connected')
    return participantNotice && <Notice text={participantNotice.text} />;
  // The contact's own name wins over the name the room reports, unless it is empty. With a contact
  // "Mum" whose room name is "Mary", and a second person "Ann", the result is "Mum, Ann". An empty
  // list joins to an empty string and becomes "Other party".
  const namesOf = (people: RoomPerson[]) =>
    people
      .map(({ identity, name }) => (identity === contact?.ovUserId && contact.name) || name)
      .join(', ') || 'Other party';
  // Stays empty until a health report exists. The notice below also needs exactly one participant,
  // because "Other person" would be ambiguous among several.
  const quality = state.remoteCallHealth?.internetQuality ?? '';
  const muted = callParticipants.filter(({ microphone }) => microphone === 'muted');
  // Used twice: for the notice about others, and to hold back the card about your own screen while
  // somebody else shares.
  const sharing = callParticipants.filter(({ screen }) => screen);
  return (
    <>
      {state.isVideoCall && state.videoRecovering && (
        <Notice color="warning" text="Restoring video..." />
      )}
      {isWeak(quality) && callParticipants.length === 1 && (
        <Notice
          color="warning"
          text={`Other person’s internet is ${quality === 'poor' ? 'weak' : 'disconnected'}.`}
        />
      )}
      {sharing.length > 0 && <Notice text={`${namesOf(sharing)} is sharing a screen`} />}
      {muted.length > 0 && <Notice text={`${namesOf(muted)} muted their microphone`} />}
      {participantNotice && <Notice text={participantNotice.text} />}
      {state.liveCaptionsEnabled && (
        <Text
          color={state.liveCaptionText ? 'text' : 'mutedText'}
          numberOfLines={4}
          accessibilityLiveRegion="polite"
          style={styles.captions}
        >
          {state.liveCaptionText || 'No captions have arrived yet.'}
        </Text>
      )}
      {state.isScreenSharing && !sharing.length && (
        <Card
          title="You're sharing your screen"
          note="Call stays active while you move around the phone"
        >
          <Button
            compact
            kind="danger"
            label="Stop"
            accessibilityLabel="Stop screen share"
            onPress={() => void toggleScreenShare(callEngine)}
          />
        </Card>
      )}
      {state.isVideoOffered && !state.isVideoCall && (
        <Card
          title="Video requested"
          note={`${namesOf(callParticipants.filter(({ camera }) => camera))} started video. Join with your camera or view only.`}
        >
          <Button
            compact
            kind="quiet"
            label="View only"
            style={styles.choice}
            onPress={() => void respondToVideoUpgrade(callEngine, 'view')}
          />
          <Button
            compact
            label="Join video"
            style={styles.choice}
            onPress={() => void respondToVideoUpgrade(callEngine, 'join')}
          />
        </Card>
      )}
    </>
  );
}

/**
 * A polite live region lets screen readers announce new text without interrupting speech.
 */
const Notice = ({ text, color }: { text: string; color?: 'warning' }) => (
  <Text
    variant="note"
    color={color}
    numberOfLines={2}
    accessibilityLiveRegion="polite"
    style={styles.notice}
  >
    {text}
  </Text>
);

interface CardProps {
  title: string;
  note: string;
  /**
   * The buttons, laid out in one row below the note.
   */
  children: ReactNode;
}

/**
 * The alert role marks a card as more urgent than a Notice.
 */
const Card = ({ title, note, children }: CardProps) => (
  <View accessibilityRole="alert" style={styles.card}>
    <Text variant="strong">{title}</Text>
    <Text variant="note" color="softText">
      {note}
    </Text>
    <View style={styles.choices}>{children}</View>
  </View>
);

/**
 * Notices and captions are Text with a background, which needs `overflow: 'hidden'` to be clipped
 * to the rounded corners on iOS.
 */
const styles = StyleSheet.create({
  notice: {
    alignSelf: 'center',
    paddingVertical: spacing.small,
    paddingHorizontal: spacing.medium,
    overflow: 'hidden',
    borderRadius: radii.large,
    textAlign: 'center',
    backgroundColor: glass,
  },
  captions: {
    padding: spacing.snug,
    overflow: 'hidden',
    borderRadius: radii.medium,
    textAlign: 'center',
    backgroundColor: glass,
  },
  card: {
    gap: spacing.tiny,
    padding: spacing.medium,
    borderRadius: radii.large,
    backgroundColor: darkColors.surface,
  },
  choices: { flexDirection: 'row', gap: spacing.snug, marginTop: spacing.small },
  choice: { flex: 1 },
});
