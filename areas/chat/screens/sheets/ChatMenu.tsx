/*
 * Lists the actions for a whole chat in a sheet and runs the one that is pressed. The entries are
 * rebuilt from the chat's state on each render, so their words and icons show what a press would
 * do now, and the last one depends on the kind of chat and the person's role. Pressing a row goes
 * through one shared task, which marks that row with a spinner and closes the sheet only when the
 * action succeeded. What lies outside the menu, such as other tools or the search, is reached
 * through callbacks from the surrounding screen.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';

import { handleLeaveGroup } from '@/areas/groups/info/endings';
import { openGroupInfo } from '@/areas/groups/info/loadGroupInfo';
import { useTask } from '@/store/useTask';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Sheet } from '@/ui/Sheet';
import { Spinner } from '@/ui/Spinner';
import {
  chatAccentThemes,
  handleArchiveChat,
  handleBlockUser,
  handleDeleteLocalGroup,
  handleMuteChat,
  membershipLost,
  readDirectBlock,
} from '../..';
import { useChat, useChatScreen } from '../chatContext';
import { afterSheet } from './afterSheet';
import { confirmDisappearing } from './confirmDisappearing';

/** What opens above the chat. */
export type ChatTool = 'menu' | 'contact' | 'accent' | 'sounds' | 'gallery' | 'starred' | 'saved';

/** Actions that the screen around the menu carries out. */
interface MenuCallbacks {
  /** Only where the header has no room for the search. */
  onSearch?: () => void;
  onOpen: (tool: ChatTool) => void;
  /** Called when the chat was deleted. */
  onLeave: () => void;
}

interface ChatMenuProps extends MenuCallbacks {
  isOpen: boolean;
  title: string;
  onClose: () => void;
}

interface Entry {
  label: string;
  icon: IconName;
  /**
   * Colours the label and the icon as a warning; it does not ask for confirmation.
   */
  isDanger?: boolean;
  /** Without it the entry is disabled: a later version brings it. */
  run?: () => Promise<void> | void;
}

export function ChatMenu({ isOpen, title, onClose, ...callbacks }: ChatMenuProps) {
  const { chat } = useChatScreen();
  const entries = useEntries(callbacks);
  // Position of the row pressed last, which matters only while the task is busy. A position is
  // used rather than the label, because muting can turn "Mute chat" into "Unmute chat" while the
  // action still runs, and the row keeps its place.
  const [chosen, setChosen] = useState(0);
  const action = useTask('This did not work. Please try again.', { alertTitle: title });
  // Whether the person is blocked is read again on each opening, since the last entry's label and
  // colour depend on it. Groups have no such state and are skipped.
  useEffect(() => {
    if (isOpen && !chat.isGroup) void readDirectBlock(chat);
  }, [isOpen, chat]);

  async function choose(index: number, run: NonNullable<Entry['run']>) {
    // A second press counts for nothing: it would undo most of these actions.
    const isDone = await action.run(async () => {
      // Set inside the task, so that a press the task ignores can't move the spinner to another
      // row.
      setChosen(index);
      await run();
    });
    // After a failure the sheet stays open, so the action can be tried again from the same place.
    if (isDone) onClose();
  }

  return (
    <Sheet visible={isOpen} title={title} onClose={onClose}>
      <Card padded={false} style={styles.entries}>
        {entries.map(({ label, icon, isDanger, run }, index) => (
          <ListRow
            inset
            key={label}
            title={label}
            separator={index > 0}
            disabled={!run}
            color={isDanger ? 'dangerText' : 'text'}
            leading={
              action.isBusy && chosen === index ? (
                <Spinner size={22} />
              ) : (
                <Icon
                  name={icon}
                  size={22}
                  color={run ? (isDanger ? 'dangerText' : 'softText') : 'disabledText'}
                />
              )
            }
            onPress={run && (() => void choose(index, run))}
          />
        ))}
      </Card>
    </Sheet>
  );
}

/**
 * Group and direct chats keep muting and archiving in different fields of the state, so each
 * selector first looks at the kind of chat. A muted group gives "Unmute Group", a direct chat that
 * isn't muted gives "Mute chat".
 */
function useEntries({ onSearch, onOpen, onLeave }: MenuCallbacks): Entry[] {
  const { chat } = useChatScreen();
  const isMuted = useChat((state) =>
    chat.isGroup ? state.groupPreferences.muted : state.directMuted,
  );
  const isBlocked = useChat((state) => state.directBlocked);
  const isArchived = useChat((state) =>
    chat.isGroup ? state.groupPreferences.archived : state.directArchived,
  );
  const accent = useChat((state) => chatAccentThemes[state.chatAccentId].label);
  const kind = chat.isGroup ? 'Group' : 'chat';
  const groupEnd = useGroupEnd(onLeave);
  // Returns a function for the entry to run later. As choose closes the menu after run, the screen
  // gets onOpen first and onClose second.
  const open = (tool: ChatTool) => () => onOpen(tool);

  const groupInfo: Entry = {
    label: 'Group Info',
    icon: 'people-outline',
    run: () => openGroupInfo(chat),
  };
  const disappearing: Entry = {
    label: 'Disappearing messages: 24h',
    icon: 'timer-outline',
    run: () => confirmDisappearing(chat),
  };
  const search: Entry = {
    label: 'Search in conversation',
    icon: 'search',
    // The menu is still open when this runs, so the search is handed to afterSheet instead of
    // being called here. The check on onSearch is for the type: the entry is listed only when it
    // exists.
    run: () => onSearch && afterSheet(onSearch),
  };
  // Labels serve as list keys, so they must differ within one menu. Either kind of chat has nine
  // entries, and the search makes it ten.
  return [
    ...(onSearch ? [search] : []),
    ...(chat.isGroup ? [groupInfo] : []),
    {
      label: `${isMuted ? 'Unmute' : 'Mute'} ${kind}`,
      icon: isMuted ? 'notifications-outline' : 'notifications-off-outline',
      run: () => handleMuteChat(chat),
    },
    {
      label: `${isArchived ? 'Unarchive' : 'Archive'} ${kind}`,
      icon: 'archive-outline',
      run: () => handleArchiveChat(chat),
    },
    // Nothing keeps this choice for a group.
    ...(chat.isGroup ? [] : [disappearing]),
    { label: `Chat accent: ${accent}`, icon: 'color-palette-outline', run: open('accent') },
    { label: 'Message sounds', icon: 'musical-notes-outline', run: open('sounds') },
    { label: 'Media gallery', icon: 'images-outline', run: open('gallery') },
    { label: 'Starred messages', icon: 'star-outline', run: open('starred') },
    { label: 'Saved messages', icon: 'bookmark-outline', run: open('saved') },
    chat.isGroup
      ? groupEnd
      : {
          label: isBlocked ? 'Unblock user' : 'Block user',
          icon: 'ban-outline',
          isDanger: !isBlocked,
          run: () => handleBlockUser(chat),
        },
  ];
}

/** The entry that deletes or leaves a group, by the person's role. */
function useGroupEnd(onLeave: () => void): Entry {
  const { chat } = useChatScreen();
  const isLost = useChat((state) => membershipLost(chat, state));
  const isOwner = useChat((state) => state.membershipState?.group_role === 'owner');
  // Comes before the role, so a lost membership offers only the deletion on this device, even if
  // the stored role is still owner.
  if (isLost) {
    return {
      label: 'Delete from my device',
      icon: 'trash-outline',
      isDanger: true,
      run: () => handleDeleteLocalGroup(chat, onLeave),
    };
  }
  return isOwner
    ? {
        label: 'Delete Group for everyone',
        icon: 'trash-outline',
        isDanger: true,
        // Only raises the flag for the confirmation; nothing is deleted by this press itself.
        run: () => afterSheet(() => chat.store.setState({ deleteGroupConfirmVisible: true })),
      }
    : {
        label: 'Leave Group',
        icon: 'exit-outline',
        isDanger: true,
        run: () => handleLeaveGroup(chat),
      };
}

const styles = StyleSheet.create({
  entries: { marginHorizontal: -8 },
});
