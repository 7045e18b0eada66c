/*
 * Offers to delete a group's conversation from this phone, with the deletion itself run only from
 * the dialog's destructive button.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { reasonOf } from '@/server/requestErrors';
import type { ChatSession } from '../chat.types';
import { deleteLocalChat } from '../messages/deleteLocalChat';

/** Asks first, deletes the group's messages from this phone, and leaves the chat. */
export function handleDeleteLocalGroup(
  { me, conversationId }: ChatSession,
  leaveChat: () => void,
): void {
  async function remove(): Promise<void> {
    try {
      await deleteLocalChat(me, conversationId);
      // Reached only once the deletion has succeeded; after a failure the chat stays open and an
      // alert gives the reason, or a general sentence if there is none.
      leaveChat();
    } catch (error) {
      const text = reasonOf(error) || 'Could not delete the local conversation.';
      brovikAlertAlert('Delete from device', text);
    }
  }
  brovikAlertAlert(
    'Delete from my device?',
    'This removes the retained conversation from this device only. It does not delete the Group for other people.',
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete from Device', style: 'destructive', onPress: () => void remove() },
    ],
  );
}
