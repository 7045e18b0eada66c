import { randomUuid } from '../security/random';
import { chatTaskHost } from './chatTask';
import type { ChatNotificationModule, ChatTask } from './chatTask.types';
import { notifications } from './notifications';
import type { Notice } from './notifications.types';
import type { QuickAction } from './quickActions';

export type ChatOperation = 'preview' | QuickAction;

let runTask: ChatTask = async () => {};
/** Notices that a task works for, by the number that it was given: below 0, unlike Android's own. */
const waiting = new Map<number, Notice>();
let lastNumber = 0;

/** The task that reads chat notices and carries out their quick actions, without any screen. */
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
 * Shows a message that came while the app was away, first without its words and then with them.
 * In builds with a service of their own for this, that has shown it already.
 */
export async function showChatNotice(notice: Notice): Promise<void> {
  if (chatTaskHost.module) return;
  await notifications.show(notice);
  await run(notice, { operation: 'preview' satisfies ChatOperation });
}

export const runQuickAction = (notice: Notice, operation: QuickAction, reply = '') =>
  run(notice, { operation, operationId: randomUuid(), reply });

/** How a task ended: its notice shows the text, or goes when there is nothing left to say. */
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
