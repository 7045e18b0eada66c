/*
 * Draws the top bar of a chat: back, the person or group, search, calls and the menu. The header
 * measures the name to decide where the encryption badge goes and passes that on to the subtitle.
 * The spoken label and the visible subtitle both take their words from `useStatusLine`, so they
 * agree on typing and presence. Each of those subscribes for itself, which keeps frequent changes
 * of status from redrawing the whole bar.
 */
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { openGroupInfo } from '@/areas/groups/info/loadGroupInfo';
import { hasWaiting } from '@/areas/groups/openGroup';
import { useContactPresence } from '@/areas/people/presence/contactPresence';
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { CALLS_ENABLED } from '@/config/calls';
import { useAppStore } from '@/store/appStore';
import { Icon, type IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ownDirection, Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { useIsNarrow } from '@/ui/useIsNarrow';
import { usePageTitle } from '@/ui/usePageTitle';
import { type ChatConversation, headerStatusLabel, isOfficialChannel } from '../..';
import { useChat, useChatScreen } from '../chatContext';
import { startChatCall } from '../startChatCall';
import { chatName } from './chatName';

/** With larger letters, names would end after the first few. */
const useMaxScale = (): number => (useWindowDimensions().width < 340 ? 1.1 : 1.3);

interface ChatHeaderProps {
  contact: ChatConversation;
  /**
   * Without it the search button is left out altogether.
   */
  onBack: () => void;
  /** Undefined on narrow phones, which have the search in the menu until it is open. */
  onSearch?: () => void;
  /**
   * Used for direct chats only; in a group a tap on the name opens the group's info instead.
   */
  onMenu: () => void;
  /** Shows the person of a direct chat. */
  onContact: () => void;
}

export function ChatHeader({ contact, onBack, onSearch, onMenu, onContact }: ChatHeaderProps) {
  const colors = useColors();
  // The avatar's `uid` falls back to the conversation's id where the chat has no contact uid.
  const { chat } = useChatScreen();
  const isNarrow = useIsNarrow();
  const isOfficial = isOfficialChannel(contact);
  const name = chatName(contact);
  usePageTitle(name);
  // The user's font scale counts like extra letters. Ten letters at 1.0 give 10 and stay on one
  // line; at 1.2 they give 12, which is over 11, so the name turns smaller and may take three
  // lines.
  const { fontScale } = useWindowDimensions();
  // Longer names need the line for themselves.
  const isLong = name.length * fontScale > 11;
  // Exactly one place shows the badge: beside the name if this is false, in the subtitle if it is
  // true. Official channels have it in neither.
  const badgeIsBelow = isNarrow || isLong;
  // Drives both the red dot on the avatar and the spoken "something waits for you", as the dot
  // alone says nothing to a screen reader.
  const isWaitedFor = useChat((state) => hasWaiting(chat.me, state));
  return (
    <View
      style={[styles.header, { backgroundColor: colors.bar, borderBottomColor: colors.border }]}
    >
      <IconButton icon="arrow-back" label="Back" onPress={onBack} />
      <Who
        contact={contact}
        about={[
          name,
          chat.isGroup ? 'group info' : 'contact info',
          isWaitedFor && 'something waits for you',
        ]}
        onPress={chat.isGroup ? () => openGroupInfo(chat) : onContact}
      >
        <View>
          <PersonAvatar
            name={name}
            uid={chat.contactUid || chat.conversationId}
            avatar={(contact.isGroup && contact.groupAvatar) || contact.avatar || undefined}
            size={36}
          />
          {isWaitedFor && (
            <View
              style={[styles.dot, { backgroundColor: colors.danger, borderColor: colors.bar }]}
            />
          )}
        </View>
        <View style={styles.identity}>
          <View style={styles.line}>
            <Text
              variant={isLong ? 'label' : 'strong'}
              numberOfLines={isLong ? 3 : 1}
              maxFontSizeMultiplier={useMaxScale()}
              style={[ownDirection, styles.shrink, isLong && styles.longName]}
            >
              {name}
            </Text>
            {!isOfficial && !badgeIsBelow && <EncryptionBadge />}
          </View>
          <View style={styles.line}>
            <Subtitle contact={contact} isOfficial={isOfficial} hasBadge={badgeIsBelow} />
          </View>
        </View>
      </Who>
      {onSearch && (
        <IconButton icon="search" label="Search in conversation" size={22} onPress={onSearch} />
      )}
      {CALLS_ENABLED && !isOfficial && (
        <>
          <CallButton icon="call-outline" label="Audio call" size={22} contact={contact} />
          <CallButton icon="videocam-outline" label="Video call" isVideo contact={contact} />
        </>
      )}
      <IconButton icon="ellipsis-vertical" label="Chat options" size={22} onPress={onMenu} />
    </View>
  );
}

interface CallButtonProps {
  icon: IconName;
  label: string;
  size?: number;
  isVideo?: boolean;
  contact: ChatConversation;
}

/**
 * `icon`, `label` and `size` are passed on untouched. The call itself starts from the chat and
 * contact, as audio unless `isVideo` is set.
 */
function CallButton({ contact, isVideo = false, ...button }: CallButtonProps) {
  const { chat } = useChatScreen();
  return <IconButton {...button} onPress={() => startChatCall(chat, contact, isVideo)} />;
}

interface WhoProps {
  contact: ChatConversation;
  /**
   * Parts that don't apply come as false and are filtered out before the label is joined.
   */
  about: (string | false)[];
  onPress: () => void;
  children: ReactNode;
}

/** Apart from the header like the subtitle, as screen readers read its label in place of what it shows. */
function Who({ contact, about, onPress, children }: WhoProps) {
  // The short form, so that a screen reader isn't made to read out the phone number after a
  // status.
  const status = useStatusLine(contact, true);
  // Gives, for example, "Ann, contact info, typing…, E2EE". The badge inside isn't read by itself,
  // so its text is repeated here.
  const spoken = [...about, status, !isOfficialChannel(contact) && 'E2EE'];
  return (
    <Touchable
      accessibilityLabel={spoken.filter(Boolean).join(', ')}
      onPress={onPress}
      style={styles.who}
    >
      {children}
    </Touchable>
  );
}

/** "typing…", or else how one stands with the other side. */
function useStatusLine(contact: ChatConversation, isShort: boolean): string {
  // All hooks come before the first return. Moving one below it would change the order of hooks as
  // soon as someone starts typing.
  const { chat } = useChatScreen();
  const typing = useChat((state) => state.typingLabel);
  const presence = useContactPresence(chat.contactUid);
  // True while the contact is in the user's current call; `headerStatusLabel` weighs it together
  // with the presence.
  const isInOwnCall = useAppStore((state) => state.callCompany.includes(chat.contactUid));
  const phone = contact.phone ?? '';
  // Typing wins over everything else, in groups and official channels too. Only null means that
  // nobody types.
  if (typing !== null) return typing;
  if (chat.isGroup) return isShort ? 'Group chat' : 'Group chat · Tap for info';
  if (isOfficialChannel(contact)) return `${contact.vuz || phone} · Official VUZ`;
  const status = headerStatusLabel(chat, presence, isInOwnCall);
  // The short form is the status alone. The long form joins both, as in "online · 555", and leaves
  // out whichever is empty. Without a status even the short form falls back to the phone number.
  return status && isShort ? status : [status, phone].filter(Boolean).join(' · ');
}

interface SubtitleProps {
  contact: ChatConversation;
  isOfficial: boolean;
  /** Beside the badge there is room for only a word or two. */
  hasBadge: boolean;
}

/** Apart from the header, so that each "typing…" draws only this again. */
function Subtitle({ contact, isOfficial, hasBadge }: SubtitleProps) {
  // Read here as well as in `useStatusLine`, since typing also changes the look: the badge makes
  // way, the text is held to one line and takes the accent colour.
  const typing = useChat((state) => state.typingLabel);
  const status = useStatusLine(contact, hasBadge);
  return (
    <>
      {hasBadge && !isOfficial && typing === null && <EncryptionBadge />}
      <Text
        variant="caption"
        color={typing ? 'accent' : 'mutedText'}
        numberOfLines={hasBadge && typing === null ? 2 : 1}
        maxFontSizeMultiplier={useMaxScale()}
        style={styles.shrink}
      >
        {status}
      </Text>
    </>
  );
}

/**
 * Its letters grow only up to the limit of `useMaxScale`, like the name and subtitle beside it.
 */
const EncryptionBadge = () => (
  <View style={styles.badge}>
    <Icon name="lock-closed" size={10} color="success" />
    <Text
      variant="caption"
      color="success"
      maxFontSizeMultiplier={useMaxScale()}
      style={styles.badgeText}
    >
      E2EE
    </Text>
  </View>
);

/**
 * `minWidth: 0` on `who` and `identity` lets them become narrower than their text in a browser.
 * Without it a long name could push the buttons out of the bar.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 60,
    paddingHorizontal: spacing.tiny,
    paddingVertical: spacing.tiny,
    borderBottomWidth: 1,
  },
  who: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minWidth: 0,
    minHeight: sizes.touch,
    borderRadius: radii.tile,
  },
  dot: {
    position: 'absolute',
    top: -2,
    right: -2,
    width: 12,
    height: 12,
    borderWidth: 2,
    borderRadius: 6,
  },
  identity: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  shrink: { flexShrink: 1 },
  longName: { lineHeight: 18 },
  badge: { flexDirection: 'row', flexShrink: 0, alignItems: 'center', gap: 2 },
  badgeText: { fontSize: 10, lineHeight: 14, fontWeight: '700', letterSpacing: 0.2 },
});
