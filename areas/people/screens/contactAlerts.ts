import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { fieldsOf } from '@/base/fields';

/** The client library's errors are plain objects with a message. */
export function showFailure(title: string, error: unknown, fallback: string): void {
  const { message } = fieldsOf(error);
  brovikAlertAlert(title, message || fallback);
}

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
