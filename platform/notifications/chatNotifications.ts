import { randomUuid } from '../security/random';
import { chatTaskHost } from './chatTask';
import type { ChatNotificationModule, ChatTask } from './chatTask.types';
import { notifications } from './notifications';
import type { Notice } from './notifications.types';
import type { QuickAction } from './quickActions';

export type ChatOperation = 'preview' | QuickAction;

let runTask: ChatTask = async () => {};
/** The notification of each running task, by number. Negative, as Android's own are positive. */
const waiting = new Map<number, Notice>();
let lastNumber = 0;

/** Registers the task that handles chat notifications without a screen. */
export function registerChatTask(name: string, task: ChatTask): void {
  runTask = task;
  chatTaskHost.register(name, task);
  notifications.onQuickAction(runQuickAction);
}

async function run(notice: Notice, action: object): Promise<void> {
  const notificationId = --lastNumber;
  waiting.set(notificationId, notice);
  await runTask({ ...notice.data, ...action, notificationId });
  waiting.delete(notificationId);
}

/**
 * Shows a message that arrived in the background: at once, and again when it is decrypted. Builds
 * with a native service have shown it already.
 */
export async function showChatNotice(notice: Notice): Promise<void> {
  if (chatTaskHost.module) return;
  await notifications.show(notice);
  await run(notice, { operation: 'preview' satisfies ChatOperation });
}

export const runQuickAction = (notice: Notice, operation: QuickAction, reply = '') =>
  run(notice, { operation, operationId: randomUuid(), reply });

/** Reports a task's result: the notification shows the text, or is dismissed if it is "". */
export const completeChatTask: ChatNotificationModule['complete'] = async (
  notificationId,
  operationId,
  operation,
  isSuccess,
  text,
) => {
  const notice = waiting.get(notificationId);
  if (!notice) {
    await chatTaskHost.module?.complete(notificationId, operationId, operation, isSuccess, text);
  } else if (text) {
    const isSent = isSuccess && operation === 'chat_reply';
    const body = isSent ? `You: ${text}` : text;
    await notifications.show({ ...notice, body, isSilent: true });
  } else {
    await notifications.dismiss(notice.id);
  }
};
