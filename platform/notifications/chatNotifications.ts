import { sha256 } from '../security/digest';
import { randomUuid } from '../security/random';
import { notifications } from './notifications';
import type { Notice, QuickActionPress } from './notifications.types';
import type { QuickAction } from './quickActions';

export type ChatOperation = 'preview' | QuickAction;

type ChatTask = (payload: Record<string, unknown>) => Promise<void>;

let runTask: ChatTask = async () => {};
/** Notices that a task works for, by the number that it was given. */
const waiting = new Map<number, Notice>();
let lastNumber = 0;

/** The task that reads chat notices and carries out their quick actions, without any screen. */
export function registerChatTask(task: ChatTask): void {
  runTask = task;
  notifications.onQuickAction(runPress);
}

async function run(notice: Notice, action: object): Promise<void> {
  const notificationId = ++lastNumber;
  waiting.set(notificationId, notice);
  await runTask({ ...notice.data, ...action, notificationId });
  waiting.delete(notificationId);
}

/** Shows a message that came while the app was away, first without its words and then with them. */
export async function showChatNotice(notice: Notice): Promise<void> {
  await notifications.show(notice);
  await run(notice, { operation: 'preview' satisfies ChatOperation });
}

export const runQuickAction = (notice: Notice, operation: QuickAction, reply = '') =>
  run(notice, { operation, operationId: randomUuid(), reply });

const presses = new Map<string, Promise<void>>();

/** Runs once, however often the phone reports the press. */
export function runPress(press: QuickActionPress): Promise<void> {
  const running = presses.get(press.id) ?? runOnce(press);
  presses.set(press.id, running);
  return running;
}

/** Even if the app was restarted in between: the server stores one reply for each of these ids. */
async function runOnce({ notice, action, reply, id }: QuickActionPress): Promise<void> {
  const operationId = uuidOf(await sha256(new TextEncoder().encode(id)));
  await run(notice, { operation: action, operationId, reply });
}

/** In the form of random ones, which the server expects. */
function uuidOf(digest: Uint8Array): string {
  const hex = Array.from(digest.slice(0, 16), (byte) => byte.toString(16).padStart(2, '0')).join(
    '',
  );
  return hex.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12})$/, '$1-$2-4$3-8$4-$5');
}

/** How a task ended: its notice shows the text, or goes when there is nothing left to say. */
export async function completeChatTask(
  notificationId: number,
  operation: string,
  isSuccess: boolean,
  text: string,
): Promise<void> {
  const notice = waiting.get(notificationId);
  if (!notice) return;
  if (text) {
    const isSent = isSuccess && operation === 'chat_reply';
    const body = isSent ? `You: ${text}` : text;
    await notifications.show({ ...notice, body, isSilent: true });
  } else {
    await notifications.dismiss(notice.id);
  }
}
