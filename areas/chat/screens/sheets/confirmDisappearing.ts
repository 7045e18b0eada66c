/*
 * Asks in an alert before the older messages of a chat are emptied, and begins only when the
 * destructive button is pressed. A failure is shown in a second alert under the same title.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { type ChatSession, handleDisappearingMessages } from '../..';

/** Asks first, as nothing brings the messages back. */
export function confirmDisappearing(chat: ChatSession): void {
  const title = 'Disappearing messages: 24h';
  const empty = () =>
    handleDisappearingMessages(chat).catch((error) => brovikAlertAlert(title, error));
  brovikAlertAlert(
    title,
    `All messages older than 24 hours are emptied now, for both of you and for good. Later ones stay until one of you does this again. ${chat.conversation.name || 'Your contact'} sees that you did it.`,
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Empty now',
        style: 'destructive',
        // The promise can be dropped, as empty catches its rejection itself.
        onPress: () => void empty(),
      },
    ],
  );
}
