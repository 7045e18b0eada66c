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
import { type ChatConversation, headerStatusLabel, isOfficialChannel } from '../..';
import { useChat, useChatScreen } from '../chatContext';
import { startChatCall } from '../startChatCall';
import { chatName } from './chatName';

/** With larger letters, names would end after the first few. */
const useMaxScale = (): number => (useWindowDimensions().width < 340 ? 1.1 : 1.3);

interface ChatHeaderProps {
  contact: ChatConversation;
  onBack: () => void;
  /** Undefined on narrow phones, which have the search in the menu until it is open. */
  onSearch?: () => void;
  onMenu: () => void;
  /** Shows the person of a direct chat. */
  onContact: () => void;
}

export function ChatHeader({ contact, onBack, onSearch, onMenu, onContact }: ChatHeaderProps) {
  const colors = useColors();
  const { chat } = useChatScreen();
  const isNarrow = useIsNarrow();
  const isOfficial = isOfficialChannel(contact);
  const name = chatName(contact);
  // Longer names need the line for themselves.
  const isLong = name.length > 11;
  const badgeIsBelow = isNarrow || isLong;
  const isWaitedFor = useChat((state) => hasWaiting(chat.me, state));
  return (
    <View
      style={[styles.header, { backgroundColor: colors.bar, borderBottomColor: colors.border }]}
    >
      <IconButton icon="arrow-back" label="Back" onPress={onBack} />
      <Touchable
        accessibilityLabel={[
          name,
          chat.isGroup ? 'group info' : 'contact info',
          isWaitedFor && 'something waits for you',
        ]
          .filter(Boolean)
          .join(', ')}
        onPress={chat.isGroup ? () => openGroupInfo(chat) : onContact}
        style={styles.who}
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
      </Touchable>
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

function CallButton({ contact, isVideo = false, ...button }: CallButtonProps) {
  const { chat } = useChatScreen();
  return <IconButton {...button} onPress={() => startChatCall(chat, contact, isVideo)} />;
}

interface SubtitleProps {
  contact: ChatConversation;
  isOfficial: boolean;
  /** Beside the badge there is room for only a word or two. */
  hasBadge: boolean;
}

/** Apart from the header, so that each "typing…" draws only this again. */
function Subtitle({ contact, isOfficial, hasBadge }: SubtitleProps) {
  const { chat } = useChatScreen();
  const typing = useChat((state) => state.typingLabel);
  const presence = useContactPresence(chat.contactUid);
  const isInOwnCall = useAppStore((state) => state.callCompany.includes(chat.contactUid));
  const phone = contact.phone ?? '';
  const about = () => {
    if (chat.isGroup) return hasBadge ? 'Group chat' : 'Group chat · Tap for info';
    if (isOfficial) return `${contact.vuz || phone} · Official VUZ`;
    const status = headerStatusLabel(chat, presence, isInOwnCall);
    return status && hasBadge ? status : [status, phone].filter(Boolean).join(' · ');
  };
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
        {typing ?? about()}
      </Text>
    </>
  );
}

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
