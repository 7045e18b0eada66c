/*
 * Covers the two sounds around a call: the ringtone for an incoming one and the tone a caller
 * hears while waiting. Both groups read the current choice from the app store and show it with
 * CallChoices. Ringtone changes go to the ringing helpers together with the page, while a ringback
 * pick is stored directly and played at once. That preview needs cleaning up when the group leaves
 * the screen.
 */
import { useEffect, useRef } from 'react';

import { DIAL_TONE_LIST, previewDialTone, stopDialTone } from '@/areas/calls/sounds/ringback';
import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import {
  chooseRingtoneMode,
  openFullScreenCallAccess,
  openNotificationSettings,
  pickPhoneRingtone,
} from '../../calls/ringing';
import { SettingGroup } from '../SettingGroup';
import { SettingRow } from '../SettingRow';
import { useSettings } from '../shell/useSettings';
import { CallChoices } from './CallChoices';

/**
 * Mode and ringtone are set apart: the radio group chooses between sound and vibration, and the
 * row below it picks the sound in either mode.
 */
export function IncomingRingtone() {
  const page = useSettings();
  const mode = useAppStore((state) => state.incomingRingtoneMode);
  // May be empty; the option's note and the row below then both ask for a choice instead.
  const title = useAppStore((state) => state.incomingRingtoneTitle);
  return (
    <SettingGroup
      title="INCOMING RINGTONE"
      note="Orvanta uses the ringtone you select here for incoming audio and video calls. It does not follow the phone's default call ringtone."
    >
      <CallChoices
        chosen={mode}
        choices={[
          {
            id: 'custom',
            label: 'Orvanta Ringtone',
            note: title || 'Choose a ringtone for Orvanta calls',
            icon: 'musical-notes-outline',
          },
          {
            id: 'vibrate',
            label: 'Vibrate Only',
            note: 'No ringtone, vibration only',
            icon: 'phone-portrait-outline',
          },
        ]}
        onChoose={(id) => chooseRingtoneMode(page, id)}
      />
      <Card padded={false}>
        <SettingRow
          icon="musical-notes-outline"
          tint="mauve"
          label="Choose Orvanta Ringtone"
          value={title || 'Choose the ringtone Orvanta will use'}
          onPress={() => void pickPhoneRingtone(page)}
        />
        <SettingRow
          separator
          icon="expand-outline"
          tint="blue"
          label="Full-screen Incoming Calls"
          value="Allow Orvanta to cover the lock screen for incoming calls"
          onPress={() => void openFullScreenCallAccess(page)}
        />
        <SettingRow
          separator
          icon="settings-outline"
          tint="slate"
          label="Android App Notification Settings"
          value="Adjust Orvanta notification permissions"
          onPress={openNotificationSettings}
        />
      </Card>
    </SettingGroup>
  );
}

/**
 * Built once when the module loads, not on each render. The const assertion keeps the icon name a
 * literal; as a plain string it would not fit IconName.
 */
const tones = DIAL_TONE_LIST.map((tone) => ({ ...tone, icon: 'play-circle-outline' }) as const);

/** What the person hears while somebody else's phone rings. */
export function Ringback() {
  const chosen = useAppStore((state) => state.ringtone);
  const setRingtone = useAppStore((state) => state.setRingtone);
  // A ref and not state: the cleanup belongs to the first render, where a state value would still
  // be false, and a change here needs no redraw.
  const hasPreviewed = useRef(false);
  // Only a preview: a call that rings elsewhere goes on.
  useEffect(
    () => () => {
      // The empty dependency list keeps this for unmounting. Leaving without having tapped a tone
      // does not call stopDialTone.
      if (hasPreviewed.current) stopDialTone();
    },
    [],
  );
  // A tap does both: it stores the tone as the choice and plays it, so there is no listening
  // without choosing.
  const choose = (id: string) => {
    setRingtone(id);
    // Set before the preview starts, so leaving while it is still getting under way stops it too.
    hasPreviewed.current = true;
    void previewDialTone(id);
  };
  return (
    <SettingGroup
      title="DIAL TONE / RINGBACK"
      note="Caller hears this while waiting · Tap to preview"
    >
      <CallChoices choices={tones} chosen={chosen} hint="TAP TO PREVIEW" onChoose={choose} />
    </SettingGroup>
  );
}
