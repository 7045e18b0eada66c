/*
 * Shows a page about the other person of a direct chat: who they are, quick buttons for calls and
 * search, and cards with actions for the chat. Mute, block, accent and the count of shared items
 * are read from the chat's state, while name, phone and picture come from the contact passed in.
 * The entries that do something go through one wrapper, which closes the page, runs the action
 * through afterSheet and reports a failure under the entry's title. Tools such as the gallery or
 * the chat menu are not drawn here but requested through onOpen.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { Page } from '@/areas/people/screens/Page';
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { groupNumber } from '@/base/phoneCountries';
import { reasonOf } from '@/server/requestErrors';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { ownDirection, Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import {
  type ChatConversation,
  chatAccentThemes,
  handleBlockUser,
  handleMuteChat,
  isOfficialChannel,
  readDirectBlock,
} from '../..';
import { mediaTypeOf } from '../../media/attachment';
import { useChat, useChatScreen } from '../chatContext';
import { afterSheet } from './afterSheet';
import type { ChatTool } from './ChatMenu';
import { confirmDisappearing } from './confirmDisappearing';

interface ContactInfoProps {
  /**
   * Supplies what is displayed; the actions work on the chat from the screen context instead, so
   * both must belong to the same conversation.
   */
  contact: ChatConversation;
  onClose: () => void;
  onOpen: (tool: ChatTool) => void;
  onSearch: () => void;
  /** Missing where calls can't be made. */
  onCall?: (isVideo: boolean) => void;
}

interface Row {
  title: string;
  note?: string;
  icon: IconName;
  /**
   * Turns the row to the warning colour and also removes its chevron.
   */
  isDanger?: boolean;
  run: () => Promise<void> | void;
}

/** The person of a direct chat, and what can be done with the chat. Each entry closes the page first. */
export function ContactInfo({ contact, onClose, onOpen, onSearch, onCall }: ContactInfoProps) {
  const { chat } = useChatScreen();
  const isMuted = useChat((state) => state.directMuted);
  const isBlocked = useChat((state) => state.directBlocked);
  const accent = useChat((state) => chatAccentThemes[state.chatAccentId].label);
  // Counts the messages held in the chat's state, leaving out deleted ones and those without a
  // media type. With ten messages, of which four have media and one of these four is deleted, the
  // note reads "3 shared items". The selector returns the number and not the filtered array, which
  // would be a new object on each call.
  const sharedCount = useChat(
    (state) =>
      state.messages.filter((message) => !message.deleted && mediaTypeOf(message) !== null).length,
  );
  // Selects the badge under the name and also hides both call buttons, even where onCall is given.
  const isOfficial = isOfficialChannel(contact);
  // The void matters: an effect may return only a cleanup function or nothing, and without it the
  // arrow function would return the result of readDirectBlock.
  useEffect(() => void readDirectBlock(chat), [chat]);
  // An empty name gets the substitute as well, because || is used and not ??. The labels of the
  // call and block entries have their own shorter one, "contact".
  const name = contact.name || 'Orvanta contact';

  // Makes the press handler for an entry. The page closes first, the opposite order to the chat
  // menu, which closes after its action. By the time the action fails the page has been told to
  // close, so the error can't be shown in it and goes to an alert with the entry's title.
  const closeAndRun = (title: string, run: Row['run']) => () => {
    onClose();
    afterSheet(async () => {
      try {
        // Awaited so that a rejected promise reaches the catch below, just like an error thrown at
        // once.
        await run();
      } catch (error) {
        brovikAlertAlert(title, reasonOf(error));
      }
    });
  };
  // Each inner array becomes one card, keyed by the title of its first row, so these first titles
  // must differ from each other. Within a card the row titles are the keys.
  const groups: Row[][] = [
    [
      {
        title: 'Media, documents and links',
        note: `${sharedCount} shared items`,
        icon: 'images-outline',
        run: () => onOpen('gallery'),
      },
      { title: 'Starred messages', icon: 'star-outline', run: () => onOpen('starred') },
      { title: 'Saved messages', icon: 'bookmark-outline', run: () => onOpen('saved') },
    ],
    [
      {
        title: isMuted ? 'Unmute notifications' : 'Mute notifications',
        icon: isMuted ? 'notifications-outline' : 'notifications-off-outline',
        run: () => handleMuteChat(chat),
      },
      {
        title: 'Disappearing messages',
        note: '24 hours',
        icon: 'timer-outline',
        run: () => confirmDisappearing(chat),
      },
      {
        title: 'Chat accent',
        note: accent,
        icon: 'color-palette-outline',
        run: () => onOpen('accent'),
      },
    ],
    [
      {
        title: `${isBlocked ? 'Unblock' : 'Block'} ${contact.name || 'contact'}`,
        icon: 'ban-outline',
        isDanger: !isBlocked,
        // Blocks or unblocks according to the current state; the title and the warning colour
        // above are derived from the same flag, so that only blocking looks dangerous.
        run: () => handleBlockUser(chat),
      },
    ],
  ];

  return (
    <Page
      title="Contact info"
      onBack={onClose}
      actions={
        <IconButton
          icon="ellipsis-vertical"
          label="Chat options"
          onPress={closeAndRun('Chat options', () => onOpen('menu'))}
        />
      }
    >
      <View style={styles.person}>
        <PersonAvatar
          name={name}
          uid={chat.contactUid}
          avatar={contact.avatar || undefined}
          size={88}
        />
        <Text variant="heading" numberOfLines={4} style={[ownDirection, styles.centred]}>
          {name}
        </Text>
        {Boolean(contact.phone) && (
          <Text color="mutedText">{groupNumber(contact.phone ?? '')}</Text>
        )}
        <View style={styles.badge}>
          <Icon name={isOfficial ? 'shield-checkmark' : 'lock-closed'} size={14} color="success" />
          <Text variant="caption" color="success">
            {isOfficial ? 'Official Ridaviv Ozozaz VUZ' : 'End-to-end encrypted'}
          </Text>
        </View>
      </View>
      <View style={styles.buttons}>
        {onCall && !isOfficial && (
          <>
            <SquareButton
              icon="call-outline"
              title="Audio"
              label={`Start audio call with ${contact.name || 'contact'}`}
              onPress={closeAndRun('Audio call', () => onCall(false))}
            />
            <SquareButton
              icon="videocam-outline"
              title="Video"
              label={`Start video call with ${contact.name || 'contact'}`}
              onPress={closeAndRun('Video call', () => onCall(true))}
            />
          </>
        )}
        <SquareButton icon="search" title="Search" onPress={closeAndRun('Search', onSearch)} />
      </View>
      {groups.map((rows) => (
        <Card key={rows[0]?.title} padded={false}>
          {rows.map(({ title, note, icon, isDanger, run }, index) => (
            <ListRow
              inset
              key={title}
              title={title}
              note={note}
              separator={index > 0}
              chevron={!isDanger}
              color={isDanger ? 'dangerText' : 'text'}
              leading={<Icon name={icon} size={22} color={isDanger ? 'dangerText' : 'softText'} />}
              onPress={closeAndRun(title, run)}
            />
          ))}
        </Card>
      ))}
      <Card padded={false}>
        <ListRow
          inset
          title="Encryption"
          note="Messages and calls are end-to-end encrypted"
          leading={<Icon name="lock-closed-outline" size={22} color="softText" />}
        />
      </Card>
    </Page>
  );
}

interface SquareButtonProps {
  icon: IconName;
  title: string;
  /**
   * Spoken by screen readers in place of the title, for buttons whose short title says too little:
   * "Audio" is announced as "Start audio call with" and the name.
   */
  label?: string;
  onPress: () => void;
}

/**
 * The label falls back to the title, which is enough for the search button.
 */
function SquareButton({ icon, title, label = title, onPress }: SquareButtonProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.button, { backgroundColor: colors.surface }]}
    >
      <Icon name={icon} size={22} color="accent" />
      <Text variant="label">{title}</Text>
    </Touchable>
  );
}

/**
 * The buttons share the line equally through flex: three of them take a third each, and the search
 * fills the whole width when calls are not offered.
 */
const styles = StyleSheet.create({
  person: { alignItems: 'center', gap: 6, paddingVertical: spacing.small },
  centred: { textAlign: 'center' },
  badge: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
  buttons: { flexDirection: 'row', gap: spacing.small },
  button: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.tiny,
    minHeight: 72,
    borderRadius: radii.medium,
  },
});
