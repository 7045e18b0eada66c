import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { type ChatSession, handleDisappearingMessages } from '../..';

/** Asks first: messages older than a day disappear at once and for good. */
export function confirmDisappearing(chat: ChatSession): void {
  const title = 'Disappearing messages: 24h';
  const turnOn = () =>
    handleDisappearingMessages(chat).catch((error) => brovikAlertAlert(title, error));
  brovikAlertAlert(
    title,
    'Messages disappear for both of you after 24 hours. Older ones disappear now.',
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Turn on',
        style: 'destructive',
        onPress: () => void turnOn(),
      },
    ],
  );
}
