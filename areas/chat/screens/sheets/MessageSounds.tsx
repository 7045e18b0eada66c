/*
 * Shows the switches and chosen sounds for sent and received messages, and a picker while one of
 * the sounds is being chosen. Both pages are driven by the same setting records, which carry the
 * preference keys to read and write. The page begins with the defaults and takes over the stored
 * preferences once they are read. Each change is stored as a patch first, and the full preferences
 * that come back become the new state, so a switch moves only after the storing has succeeded.
 */
import { useEffect, useState } from 'react';

import { Page } from '@/areas/people/screens/Page';
import { Card } from '@/ui/Card';
import { RadioRow } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import {
  CHAT_RECEIVE_SOUNDS,
  CHAT_SEND_SOUNDS,
  type ChatSound,
  DEFAULT_CHAT_SOUND_PREFERENCES,
  findSound,
  getChatSoundPreferences,
  saveChatSoundPreferences,
} from '../../sounds/soundPreferences';
import { previewChatSound } from '../../sounds/sounds';
import type { ChatSoundPreferences } from '../../storedKeys';

type Kind = 'send' | 'receive';

/**
 * The fields isOn and chosen hold keys of the preferences, not values: for the received sound,
 * preferences[setting.chosen] reads preferences.receivedSoundId. This lets one piece of markup
 * serve both settings.
 */
interface SoundSetting {
  kind: Kind;
  title: string;
  note: string;
  chooser: string;
  isOn: 'sentEnabled' | 'receivedEnabled';
  chosen: 'sentSoundId' | 'receivedSoundId';
  sounds: readonly ChatSound[];
}

/**
 * The cards appear in this order, and kind is their React key, so it has to stay unique.
 */
const settings: SoundSetting[] = [
  {
    kind: 'send',
    title: 'Sent message sound',
    note: 'Plays only after Orvanta confirms Sent',
    chooser: 'Choose sent sound',
    isOn: 'sentEnabled',
    chosen: 'sentSoundId',
    sounds: CHAT_SEND_SOUNDS,
  },
  {
    kind: 'receive',
    title: 'In-chat received sound',
    note: 'Quiet chime while this exact conversation is open',
    chooser: 'Choose received sound',
    isOn: 'receivedEnabled',
    chosen: 'receivedSoundId',
    sounds: CHAT_RECEIVE_SOUNDS,
  },
];

interface MessageSoundsProps {
  onClose: () => void;
}

/** The sounds inside an open chat. They are the same for all chats. */
export function MessageSounds({ onClose }: MessageSoundsProps) {
  const [preferences, setPreferences] = useState<ChatSoundPreferences>(
    DEFAULT_CHAT_SOUND_PREFERENCES,
  );
  // Null while no picker is open. Otherwise it is the whole setting, as the picker needs its
  // sounds and the choice is stored under its key.
  const [choosing, setChoosing] = useState<SoundSetting | null>(null);
  useEffect(() => {
    void getChatSoundPreferences(true).then(setPreferences);
  }, []);
  // A failure is logged here and leaves the state as it was. The returned promise therefore
  // resolves in that case too, which lets callers drop it or wait for it without a catch of their
  // own.
  const save = (patch: Partial<ChatSoundPreferences>) =>
    saveChatSoundPreferences(patch).then(setPreferences, (error) =>
      console.warn('[ChatSounds] preferences could not be stored', error),
    );

  return (
    <>
      <Page title="Message sounds" onBack={onClose}>
        <SectionLabel>CHAT INTERACTION SOUNDS</SectionLabel>
        {settings.map((setting) => (
          <Card key={setting.kind} padded={false}>
            <SwitchRow
              inset
              title={setting.title}
              note={setting.note}
              value={preferences[setting.isOn]}
              onChange={(isOn) => void save({ [setting.isOn]: isOn })}
            />
            <ListRow
              inset
              separator
              chevron
              title={setting.chooser}
              note={findSound(setting.sounds, preferences[setting.chosen]).label}
              onPress={() => setChoosing(setting)}
            />
          </Card>
        ))}
        <Text variant="note" color="mutedText">
          Android incoming-message notification tone is separate: Settings → Notification → Message
          notification tone.
        </Text>
      </Page>
      {choosing && (
        <SoundPicker
          setting={choosing}
          chosenId={findSound(choosing.sounds, preferences[choosing.chosen]).id}
          onChoose={async ({ id }) => {
            // The preview waits for the storing to settle, and gets the id directly instead of
            // reading it back from the preferences.
            await save({ [choosing.chosen]: id });
            await previewChatSound(choosing.kind, id);
          }}
          onClose={() => setChoosing(null)}
        />
      )}
    </>
  );
}

interface SoundPickerProps {
  setting: SoundSetting;
  /**
   * Comes from findSound, not straight from the preferences, so the picker marks the same sound
   * that the card names in its note.
   */
  chosenId: string;
  onChoose: (sound: ChatSound) => Promise<void>;
  onClose: () => void;
}

/**
 * A choice doesn't close the picker, so people can listen to several sounds in turn; only going
 * back does. The first row has no separator, as nothing is above it.
 */
const SoundPicker = ({ setting, chosenId, onChoose, onClose }: SoundPickerProps) => (
  <Page title={setting.title} onBack={onClose}>
    <Card padded={false} accessibilityRole="radiogroup">
      {setting.sounds.map((sound, index) => {
        const isChosen = sound.id === chosenId;
        return (
          <RadioRow
            inset
            key={sound.id}
            isChosen={isChosen}
            title={sound.label}
            separator={index > 0}
            leading={
              <Icon
                name={isChosen ? 'checkmark-circle' : 'ellipse-outline'}
                size={22}
                color={isChosen ? 'accent' : 'mutedText'}
              />
            }
            trailing={
              <Icon name="volume-high" size={20} color={isChosen ? 'accent' : 'mutedText'} />
            }
            onPress={() => void onChoose(sound)}
          />
        );
      })}
    </Card>
  </Page>
);
