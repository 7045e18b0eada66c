/*
 * Holds two groups of settings for calls that arrive during an Orvanta call: what a second Orvanta
 * caller meets, and what is done about calls from elsewhere. Call waiting writes straight to the
 * app store through its setters. Protection reads its switches from that store too, but hands each
 * change to blockCellular or silenceOthers together with the page. Neither group has a save step.
 */
import { useStore } from 'zustand';

import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import { ChipChoices } from '@/ui/forms/Choices';
import { Text } from '@/ui/Text';
import { blockCellular, silenceOthers } from '../../calls/ringing';
import { SettingGroup } from '../SettingGroup';
import { SettingRow } from '../SettingRow';
import { useSettings } from '../shell/useSettings';
import { CallChoices } from './CallChoices';

/**
 * Seconds offered as chips. A stored delay outside this list matches none of them.
 */
const waits = [10, 15, 20, 30];

/**
 * The delay is kept apart from the mode. Its chips show only for busy_after_delay, and picking
 * another mode here does not reset it.
 */
export function CallWaiting() {
  const page = useSettings();
  const mode = useAppStore((state) => state.callWaitingMode);
  // An unset or zero delay is worded as 15 seconds in the note, while 20 reads as 20. The chips
  // hold numbers, so the value goes through Number first, and a delay kept as text would still
  // match.
  const seconds = useAppStore((state) => state.callWaitingSeconds);
  // Setters are called, not drawn, so they are read once without a subscription. The values above
  // need their selectors, or a change would not redraw the group.
  const { setCallWaitingMode, setCallWaitingSeconds } = useAppStore.getState();
  return (
    <SettingGroup
      title="CALL WAITING"
      note="Choose what happens when another person calls while you are already on an Orvanta call."
    >
      <CallChoices
        chosen={mode}
        choices={[
          {
            id: 'waiting',
            label: 'Call Waiting',
            note: 'Beep and show the waiting call until its normal call timeout',
            icon: 'call-outline',
          },
          {
            id: 'busy_after_delay',
            label: 'Busy After Delay',
            note: `Beep and show it for ${seconds || 15} seconds, then return Busy`,
            icon: 'timer-outline',
          },
          {
            id: 'always_busy',
            label: 'Always Busy',
            note: 'Do not interrupt the current call; record the attempt as missed',
            icon: 'remove-circle-outline',
          },
        ]}
        onChoose={(id) => {
          // The setter goes first, so the message comes after the store has been told. It shows
          // with each pick, whatever the mode was before.
          setCallWaitingMode(id);
          page.showMsg('Call waiting preference updated ✓');
        }}
      />
      {mode === 'busy_after_delay' && (
        <ChipChoices
          choices={waits.map((wait) => ({
            value: wait,
            label: `${wait}s`,
            accessibilityLabel: `${wait} seconds`,
          }))}
          chosen={Number(seconds)}
          onChoose={setCallWaitingSeconds}
        />
      )}
    </SettingGroup>
  );
}

/**
 * Position and description of a switch have different sources: the position is the preference in
 * the app store, the description follows the access flags in the page's store. Neither is worked
 * out from the other here.
 */
export function Protection() {
  const page = useSettings();
  // screensCalls belongs to the cellular row and silencesPhone to the row for other apps. When one
  // is false, its row names the Android access it needs but can still be switched.
  const { screensCalls, silencesPhone } = useStore(page.store);
  // The switch is drawn from this value, so if blockCellular leaves the preference alone, the
  // switch falls back to it.
  const blocks = useAppStore((state) => state.blockCellularDuringOrvantaCall);
  const silences = useAppStore((state) => state.silenceOtherCallingAppsDuringOrvantaCall);
  return (
    <SettingGroup
      title="CALL PROTECTION DURING ORVANTA CALLS"
      note="Protect an active Orvanta call from interruptions. Android controls the permissions for these features."
    >
      <Card padded={false}>
        <SettingRow
          icon="call-outline"
          tint="rose"
          label="Block Incoming Cellular Calls"
          value={
            screensCalls
              ? 'Reject incoming GSM/mobile calls while Orvanta is on a call'
              : 'Requires Android Call Screening access'
          }
          toggleValue={blocks}
          onToggle={(isOn) => blockCellular(page, isOn)}
        />
        <SettingRow
          separator
          icon="volume-mute-outline"
          tint="sand"
          label="Silence Other Calling Apps"
          value={
            silencesPhone
              ? 'Use Android Do Not Disturb while an Orvanta call is active'
              : 'Requires Android Do Not Disturb access'
          }
          toggleValue={silences}
          onToggle={(isOn) => silenceOthers(page, isOn)}
        />
      </Card>
      <Text variant="note" color="mutedText">
        Cellular calls can be rejected by Android. WhatsApp, Telegram, Messenger and other apps do
        not expose an API that lets Orvanta send their callers a busy signal, so Android Do Not
        Disturb is used to suppress those interruptions instead.
      </Text>
    </SettingGroup>
  );
}
