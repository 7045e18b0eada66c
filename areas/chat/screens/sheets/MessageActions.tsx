/*
 * Offers the actions for one message in a sheet and shows what some of them open. The actions are
 * a fixed table: a filter keeps those that suit the message, and one function carries out
 * whichever is pressed. The opened picker, editor or info page is remembered together with its
 * message, since the message passed in becomes null as soon as the sheet closes. Errors end in an
 * alert that carries the name of the action.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { askFirst } from '@/areas/people/screens/contactAlerts';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { tellBriefly } from '@/base/alerts/briefNotice';
import { reasonOf } from '@/server/requestErrors';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Sheet } from '@/ui/Sheet';
import {
  type ChatSession,
  clearSelection,
  forwardMessages,
  handleCopyMessage,
  handleDelete,
  handleDeleteForMe,
  handleReaction,
  handleStarMessage,
  retryMessage,
  saveMessages,
} from '../..';
import { isBusinessCard } from '../bubble/BusinessCard';
import { isInvoice } from '../bubble/InvoiceCard';
import { type ChatScreen, useChatScreen } from '../chatContext';
import { afterSheet } from './afterSheet';
import { EditMessage } from './EditMessage';
import { MessageInfo } from './MessageInfo';
import { ReactionPicker } from './ReactionPicker';

/** What an action opens for its message. */
type Opened = 'reactions' | 'editor' | 'info';

interface Action {
  label: string;
  icon: IconName;
  isDanger?: boolean;
  /** Without it the action is offered for every message. */
  isOffered?: (chat: ChatSession, message: ChatMessage) => boolean;
  /** A failure is shown under the action's name. */
  run?: (screen: ChatScreen, message: ChatMessage) => Promise<void> | void;
  /**
   * May be combined with run, in which case the opening is requested first.
   */
  opens?: Opened;
}

const showFailure = (action: string, error: unknown) => brovikAlertAlert(action, reasonOf(error));

const isOwn = ({ me }: ChatSession, { sender }: ChatMessage) => sender === me;

/**
 * Returns as soon as the question is asked, before there is an answer. A later failure can't reach
 * the catch in choose, so the deletion has its own.
 */
function askToDelete({ chat }: ChatScreen, message: ChatMessage): void {
  const question = { title: 'Delete this message?', message: 'It is deleted for everyone.' };
  askFirst({ ...question, answer: 'Delete', isDestructive: true }, () => {
    handleDelete(chat, message).catch((error) => showFailure('Delete for everyone', error));
  });
}

/**
 * The order here is the order in the sheet, and the labels are also the list keys, so they must be
 * unique.
 */
const actions: Action[] = [
  {
    label: 'Retry',
    icon: 'refresh',
    // Only a message that has failed or still waits in the queue can be sent again.
    isOffered: (_chat, { status }) => status === 'failed' || status === 'queued',
    run: ({ chat }, message) => void retryMessage(chat, message),
  },
  {
    label: 'Copy',
    icon: 'copy-outline',
    run: ({ chat }, message) => {
      handleCopyMessage(message);
      clearSelection(chat);
    },
  },
  {
    label: 'Reply',
    icon: 'arrow-undo-outline',
    run: ({ reply }, message) => afterSheet(() => reply(message)),
  },
  { label: 'React', icon: 'happy-outline', opens: 'reactions' },
  {
    label: 'Forward as new message',
    icon: 'arrow-redo-outline',
    run: async ({ chat }, message) => {
      // The selection is cleared only after this succeeds, so a failed forward leaves the message
      // selected.
      await forwardMessages(chat, [message]);
      clearSelection(chat);
    },
  },
  {
    label: 'Message Info',
    icon: 'information-circle-outline',
    // Receipts by member exist only for groups, and only the sender is offered them.
    isOffered: (chat, message) => chat.isGroup && isOwn(chat, message),
    opens: 'info',
  },
  {
    label: 'Edit message',
    icon: 'create-outline',
    // Business cards and invoices are left out even when they are the person's own.
    isOffered: (chat, message) =>
      isOwn(chat, message) && !isBusinessCard(message) && !isInvoice(message),
    opens: 'editor',
    run: ({ chat }) => clearSelection(chat),
  },
  {
    label: 'Pin message',
    icon: 'pin-outline',
    run: ({ chat }, pinnedMessage) => {
      // The parameter is named after the state field, so the shorthand writes the message straight
      // into it.
      chat.store.setState({ pinnedMessage });
      clearSelection(chat);
    },
  },
  {
    label: 'Star message',
    icon: 'star-outline',
    run: async ({ chat }, message) => {
      // Cleared before the request, unlike in forwarding, so the selection is gone even if
      // starring fails.
      clearSelection(chat);
      await handleStarMessage(chat, message);
    },
  },
  {
    label: 'Save message',
    icon: 'bookmark-outline',
    run: async ({ chat }, message) => {
      clearSelection(chat);
      await saveMessages(chat, [message]);
      // Comes after the await, so it is not shown when saving was rejected.
      tellBriefly('Saved.');
    },
  },
  {
    label: 'Delete for me',
    icon: 'trash-outline',
    run: ({ chat }, message) => handleDeleteForMe(chat, message),
  },
  {
    label: 'Delete for everyone',
    icon: 'trash-outline',
    isDanger: true,
    isOffered: isOwn,
    run: askToDelete,
  },
];

interface MessageActionsProps {
  /** Null while the sheet is closed. */
  message: ChatMessage | null;
  onClose: () => void;
}

/** Everything that can be done with one message, and what these actions open. */
export function MessageActions({ message, onClose }: MessageActionsProps) {
  const screen = useChatScreen();
  const { chat } = screen;
  // Holds its own reference to the message, because the editor and the info page outlive the
  // sheet.
  const [opened, setOpened] = useState<{ what: Opened; message: ChatMessage } | null>(null);
  const close = () => setOpened(null);

  // The sheet is closed before the action runs, except for reactions, which need it to stay
  // underneath. An action that returns no promise counts as finished at once, so later errors in
  // it are not seen here.
  async function choose({ label, run, opens }: Action) {
    if (!message) return;
    if (opens) setOpened({ what: opens, message });
    // The reactions lie above the sheet.
    if (opens !== 'reactions') onClose();
    try {
      // Takes the message captured by this render, so closing the sheet above doesn't take it
      // away.
      await run?.(screen, message);
    } catch (error) {
      showFailure(label, error);
    }
  }

  return (
    <>
      <Sheet visible={message !== null} title="Message" onClose={onClose}>
        <Card padded={false} style={styles.actions}>
          {actions
            .filter(({ isOffered }) => message && (isOffered?.(chat, message) ?? true))
            .map((action, index) => (
              <ListRow
                inset
                key={action.label}
                title={action.label}
                separator={index > 0}
                color={action.isDanger ? 'dangerText' : 'text'}
                leading={
                  <Icon
                    name={action.icon}
                    size={22}
                    color={action.isDanger ? 'dangerText' : 'softText'}
                  />
                }
                onPress={() => void choose(action)}
              />
            ))}
        </Card>
      </Sheet>
      {opened?.what === 'reactions' && (
        <ReactionPicker
          onClose={close}
          onChoose={(emoji) => {
            // Closes the picker and then the sheet that was left open below it. The message can
            // still be read from opened afterwards, because this handler keeps the value of its
            // render.
            close();
            onClose();
            clearSelection(chat);
            // Nothing awaits this handler, so the failure is caught on the promise itself.
            handleReaction(chat, opened.message, emoji).catch((error) =>
              showFailure('React', error),
            );
          }}
        />
      )}
      {opened?.what === 'editor' && <EditMessage message={opened.message} onClose={close} />}
      {opened?.what === 'info' && <MessageInfo message={opened.message} onClose={close} />}
    </>
  );
}

const styles = StyleSheet.create({
  actions: { marginHorizontal: -8 },
});
