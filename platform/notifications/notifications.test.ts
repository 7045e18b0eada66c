/*
 * Checks that a quick action gives the same press whether it arrives through the response listener
 * or the background task. The mocks catch both callbacks as the module registers them, and the
 * test then calls each with the same reply.
 */
import type { QuickActionPress } from './notifications.types';

type Listener = (response: unknown) => void;
/**
 * Jest moves the mock calls to the top of the file, and lets their factories use outer variables
 * whose names begin with "mock".
 */
const mockListeners: Listener[] = [];
const mockTasks = new Map<string, (body: { data: unknown }) => Promise<void>>();

jest.mock('expo-notifications', () => ({
  AndroidImportance: {},
  clearLastNotificationResponse() {},
  registerTaskAsync: async () => null,
  setNotificationCategoryAsync: async () => null,
  addNotificationResponseReceivedListener: (listener: Listener) => mockListeners.push(listener),
}));
jest.mock('../app/backgroundWork', () => ({
  outliveScreen: (task: () => Promise<void>) => task(),
}));
jest.mock('expo-task-manager', () => ({
  defineTask: (name: string, task: never) => mockTasks.set(name, task),
}));

test('the listener and the task report a reply as the same one', async () => {
  // Loaded inside the test, when the collections that the mocks fill already exist.
  const { notifications } = jest.requireActual<typeof import('./notifications')>('./notifications');
  const presses: QuickActionPress[] = [];
  notifications.onQuickAction(async (press) => void presses.push(press));
  const [task] = mockTasks.values();
  const [listener] = mockListeners;

  const data = { conversationId: 'c1' };
  const responseWith = (content: object) => ({
    actionIdentifier: 'chat_reply',
    userText: 'Yes',
    notification: { date: 1700000000, request: { identifier: 'n1', trigger: null, content } },
  });
  listener?.(responseWith({ title: 'Ann', data }));
  // The task gets the data as JSON text, where the listener got an object.
  await task?.({ data: responseWith({ title: 'Ann', dataString: JSON.stringify(data) }) });
  // The task also runs for every push.
  await task?.({ data: { notification: null, data: {} } });

  // Two, not three: the push without a notification must not count as a press.
  expect(presses).toHaveLength(2);
  expect(presses[0]).toMatchObject({ action: 'chat_reply', reply: 'Yes', notice: { data } });
  // Compares the whole press, including the id by which repeated reports are recognised.
  expect(presses[1]).toEqual(presses[0]);
});
