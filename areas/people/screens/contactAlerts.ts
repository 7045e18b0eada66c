/*
 * Asks a question with two buttons and runs `act` only when the answer is pressed. The refusal has
 * no handler, so nothing follows from it.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';

interface Question {
  title: string;
  message: string;
  /** The button that does nothing. */
  refusal?: string;
  answer: string;
  isDestructive?: boolean;
}

export function askFirst({ refusal = 'Cancel', ...question }: Question, act: () => void): void {
  brovikAlertAlert(question.title, question.message, [
    { text: refusal, style: 'cancel' },
    {
      text: question.answer,
      style: question.isDestructive ? 'destructive' : 'default',
      onPress: act,
    },
  ]);
}
