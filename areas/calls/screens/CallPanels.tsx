/*
 * Shows the sheets a call opens beside its main buttons, and carries out what is chosen in them.
 * The parent holds which sheet is open: it passes `open` and gets each change through `onOpen`, so
 * one sheet can lead to another by naming it and closes by passing null. The contents read the
 * call through `useCallEngine`, so they follow it while they are open, and act on it by handing
 * `callEngine` to the engine's controls. Reporting a problem is the exception, as it leaves the
 * sheets and goes on in alerts.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { reportDiagnosticEvent } from '@/areas/telemetry/diagnostics';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { inbox } from '@/navigation/inbox';
import { audioSession } from '@/platform/calls/audioSession';
import type { IconName } from '@/ui/Icon';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { playDTMF } from '../dialPad/keyTones';
import type { AudioRoute } from '../engine/callEngine.types';
import { sendDtmf, setAudioOutput, toggleScreenShare } from '../engine/controls';
import { callEngine } from '../phone/phoneEngine';
import { routeIcons } from './CallControls';
import { CallStatus } from './CallStatus';
import { DialKeys } from './DialKeys';
import { useCallEngine } from './useCallEngine';

export type CallPanel = 'more' | 'audio' | 'keypad' | 'information';

interface CallPanelsProps {
  /**
   * One value rather than a flag for each sheet, so two can't be visible at once. Null shows none.
   */
  open: CallPanel | null;
  onOpen: (panel: CallPanel | null) => void;
}

/** What a call offers beside its main buttons. */
export function CallPanels({ open, onOpen }: CallPanelsProps) {
  const close = () => onOpen(null);
  return (
    <>
      <Sheet visible={open === 'more'} title="More" onClose={close}>
        <MoreActions onOpen={onOpen} />
      </Sheet>
      <Sheet visible={open === 'audio'} title="Call audio" onClose={close}>
        <AudioRoutes onChosen={close} />
      </Sheet>
      <Sheet visible={open === 'keypad'} title="DTMF keypad" onClose={close}>
        <Keypad />
      </Sheet>
      <Sheet visible={open === 'information'} title="Call information" onClose={close}>
        <CallInformation />
      </Sheet>
    </>
  );
}

function MoreActions({ onOpen }: Pick<CallPanelsProps, 'onOpen'>) {
  const router = useRouter();
  const contact = useCallEngine((state) => state.contact);
  const isSharing = useCallEngine((state) => state.isScreenSharing);
  // Icon, label and action of each row. The label is also the row's React key, so no two may be
  // equal.
  const actions: [IconName, string, () => void][] = [
    [
      'chatbubble-ellipses-outline',
      'Open chat',
      () => {
        // The rows that leave the sheets close them before they act. The rows that lead to another
        // panel call `onOpen` with its name instead, which swaps the sheets in one step.
        onOpen(null);
        // The call screen lies above the app and would cover the chat, so the call goes on
        // minimised.
        callEngine.store.setState({ isMinimised: true });
        // Left in the inbox before navigating, so that the contact is already there when the tab
        // shows.
        inbox.leave({ pendingMessageContactUid: contact?.ovUserId ?? '' });
        router.navigate('/(tabs)/comms');
      },
    ],
    [
      'phone-portrait-outline',
      isSharing ? 'Stop screen share' : 'Screen share',
      () => {
        onOpen(null);
        void toggleScreenShare(callEngine);
      },
    ],
    ['keypad-outline', 'DTMF keypad', () => onOpen('keypad')],
    ['information-circle-outline', 'Call information', () => onOpen('information')],
    [
      'flag-outline',
      'Report call problem',
      () => {
        onOpen(null);
        reportCallProblem();
      },
    ],
  ];
  // Without selectable routes there is nothing to choose, so the row is left out, as is the
  // "Audio" line of the call information. With them it comes last in the list.
  if (audioSession.hasRoutes) {
    actions.push(['headset-outline', 'Audio device', () => onOpen('audio')]);
  }
  return actions.map(([icon, label, act]) => (
    <ListRow key={label} inset title={label} leading={<Icon name={icon} />} onPress={act} />
  ));
}

/**
 * The keys go into the report as `problem`, the texts onto the alert's buttons. Rewording a text
 * is harmless, but renaming a key changes what is reported.
 */
const problems = {
  audio: 'Audio problem',
  video: 'Video problem',
  connection: 'Connection problem',
  other: 'Other',
};

function reportCallProblem(): void {
  // Read once, before the question is put. The report therefore describes the call as it was when
  // the row was pressed, even if the call ends or the network recovers while the alert is open.
  const { callState, isVideoCall, networkStatus, callQuality, audioRoute, contact } =
    callEngine.store.getState();
  const report = async (problem: string) => {
    // Used twice, as fields of their own and inside `message`. A fact added here reaches both,
    // while the other person's id stays a field only.
    const facts = { callState, isVideoCall, networkStatus, callQuality, audioRoute };
    // The await has to be inside the try. A rejected report then ends in the "Report failed"
    // alert, which is why the button can drop the promise with `void`.
    try {
      await reportDiagnosticEvent({
        eventType: 'call_problem_report',
        area: 'COMMS_CALL',
        ...facts,
        problem,
        peerOvUserId: contact?.ovUserId || null,
        // The only field that reaches the server whole.
        message: JSON.stringify({ problem, ...facts }),
      });
      brovikAlertAlert('Report sent', 'The call diagnostic report has been recorded.');
    } catch {
      brovikAlertAlert('Report failed', 'The diagnostic report could not be sent.');
    }
  };
  // One button for each entry of `problems`, in the order written there, and then "Cancel", which
  // sends nothing.
  brovikAlertAlert('Report call problem', 'What went wrong?', [
    ...Object.entries(problems).map(([problem, text]) => ({
      text,
      onPress: () => void report(problem),
    })),
    { text: 'Cancel', style: 'cancel' },
  ]);
}

const routes: { route: AudioRoute; label: string; note: string }[] = [
  { route: 'earpiece', label: 'Earpiece', note: 'Phone earpiece + microphone' },
  { route: 'speaker', label: 'Speaker', note: 'Loudspeaker + phone microphone' },
  { route: 'bluetooth', label: 'Bluetooth', note: 'Headset + microphone' },
];

function AudioRoutes({ onChosen }: { onChosen: () => void }) {
  // The checkmark follows the engine's route, not the last press, so it is also right when the
  // route was changed elsewhere, such as by the speaker button of the lock screen.
  const current = useCallEngine((state) => state.audioRoute);
  return routes.map(({ route, label, note }) => (
    <ListRow
      key={route}
      inset
      title={label}
      note={note}
      accessibilityRole="radio"
      aria-checked={route === current}
      leading={
        <Icon name={routeIcons[route] ?? 'call'} color={route === current ? 'accent' : 'text'} />
      }
      trailing={route === current && <Icon name="checkmark" color="accent" />}
      onPress={() => {
        // The sheet closes at once and doesn't wait for the switch of the route.
        onChosen();
        void setAudioOutput(callEngine, route);
      }}
    />
  ));
}

/**
 * Limits only what is displayed. Further keys are still played and sent.
 */
const maxDigits = 32;

function Keypad() {
  // Lives as long as the keypad is mounted. While it is empty a space is drawn instead, which
  // keeps the line's height so that the keys don't jump at the first press.
  const [digits, setDigits] = useState('');
  return (
    <>
      <Text variant="figure" numberOfLines={1} style={styles.digits}>
        {digits || ' '}
      </Text>
      <DialKeys
        onPress={(key) => {
          // Works on the previous value, so quick presses don't overwrite each other. The newest
          // digits are kept: with 32 shown, the 33rd key pushes out the first.
          setDigits((before) => (before + key).slice(-maxDigits));
          // The tone and the sending start together and neither is awaited, so a slow one doesn't
          // hold up the next key.
          void playDTMF(key);
          void sendDtmf(callEngine, key);
        }}
      />
    </>
  );
}

function CallInformation() {
  const { contact, isVideoCall, networkStatus, callQuality, audioRoute, isScreenSharing } =
    useCallEngine((state) => state);
  // Labels in the order of display, each also the React key of its line. Spreading `false` adds
  // nothing, which leaves out "Audio" where there are no routes. The duration isn't among them
  // because it has to tick, which `CallStatus` does by itself.
  const facts = {
    Contact: contact?.name || 'Unknown',
    Type: isVideoCall ? 'Video call' : 'Audio call',
    Network: networkStatus,
    'Your connection': callQuality,
    ...(audioSession.hasRoutes && { Audio: audioRoute }),
    'Screen sharing': isScreenSharing ? 'On' : 'Off',
  };
  return (
    <>
      {Object.entries(facts).map(([label, value]) => (
        <View key={label} style={styles.fact}>
          <Text color="mutedText">{label}</Text>
          <Text variant="strong" numberOfLines={2} style={styles.value}>
            {value}
          </Text>
        </View>
      ))}
      <View style={styles.fact}>
        <Text color="mutedText">Duration</Text>
        <CallStatus variant="strong" />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  digits: { textAlign: 'center', letterSpacing: 2 },
  fact: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.medium },
  value: { flexShrink: 1, textAlign: 'right' },
});
