/*
 * Opens a real workspace with one room, one slice and one kind of unsent record, while the calls
 * that would reach the server are mocks. The tests change a slice, save or remove records, close
 * and reopen, or move between tabs, and then read the result back from the slices and the frame.
 * What the phone keeps is filed per person, so opening with an earlier id brings back what that
 * person left, and another id starts empty.
 */
import type { Fields } from '@/base/fields';
import { keptInbox } from '@/navigation/inbox';
import { setAppPhase } from '@/platform/app/appState.memory';
import { keyValue } from '@/platform/storage/keyValue';
import { ServerRefusal } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import { frame, goBack, openTab, pressTab } from './frame';
import { loader } from './jobs';
import { slice } from './slices';
import { startWorkspace } from './startWorkspace';
import { answersTo, removeRecord, saveRecord, unsent, withUnsent } from './unsent';
import type { UnsentKind, Workspace } from './workspace.types';

/**
 * Only `names` is listed as kept, so `search` falls back to '' when the workspace is opened again.
 */
const book = slice('book', () => ({ names: [] as string[], search: '' }), ['names']);

/**
 * `member` holds these two functions themselves, so tests change their behaviour in place;
 * replacing them would leave `member` with the old ones.
 */
const send = jest.fn<Promise<void>, [Workspace, Fields]>();
const remove = jest.fn<Promise<void>, [Workspace, string]>();

interface Member {
  id: string;
  name?: string;
}

const member: UnsentKind<Member> = {
  ...{ name: 'member', refusal: 'Member not saved', save: send, remove },
  // Some tests save a record with an id alone, hence the default.
  nameOf: ({ name = '' }) => name,
};

const room = { slices: [book], unsent: [member] };

async function open(me: string): Promise<Workspace> {
  const workspace = startWorkspace({ me, mode: 'individual', rooms: [room] });
  // Subscribes in the same turn as the start, so that the change that sets `isRestored` can't slip
  // by. The listener isn't called on subscribing, so `end` is assigned before it is used.
  await new Promise<void>((resolve) => {
    const end = workspace.store.subscribe(() => {
      if (!frame.of(workspace).isRestored) return;
      end();
      resolve();
    });
  });
  return workspace;
}

function setOnline(isOnline: boolean): void {
  const user = { uid: 'me', ovUserId: 'me', apiSessionToken: 'token' };
  useAppStore.getState().setUser(user);
  useAppStore.getState().setOnlineSessionState('me', 'token', false, isOnline);
}

/**
 * React Native's fetch rejects with this error when there is no connection. It makes a save wait,
 * whereas a plain Error counts as a refusal.
 */
const noNetwork = new TypeError('Network request failed');

beforeEach(() => {
  setOnline(true);
  send.mockReset().mockResolvedValue();
  remove.mockReset().mockResolvedValue();
});

test('a person finds again what the phone kept, and nobody else does', async () => {
  const first = await open('ann');
  book.change(first, { names: ['Bola'], search: 'b' });
  // Closed right after the change, without a wait: what was just entered must still reach the next
  // opening.
  first.close();
  const bobs = await open('bob');
  const again = await open('ann');
  expect([bobs, again].map(book.of)).toEqual([
    { names: [], search: '' },
    { names: ['Bola'], search: '' },
  ]);
});

test('an entry that the phone can’t read at once is read again, and one that it never can makes room', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const first = await open('fay');
  book.change(first, { names: ['Bola'] });
  first.close();
  const unreadable = new Error('database disk image is malformed');
  // Only the first read fails; after that the spy passes calls on to the real storage, so a second
  // try finds the entry.
  const read = jest.spyOn(keyValue, 'get').mockRejectedValueOnce(unreadable);
  const second = await open('fay');
  expect(book.of(second).names).toEqual(['Bola']);
  second.close();

  // Now each read fails until the spy is restored. Opening must still finish, with the slice in
  // its initial state.
  read.mockRejectedValue(unreadable);
  const third = await open('fay');
  read.mockRestore();
  expect(book.of(third).names).toEqual([]);
  book.change(third, { names: ['Chi'] });
  third.close();
  expect(book.of(await open('fay')).names).toEqual(['Chi']);
  // The unreadable entry was moved to a key of its own instead of being overwritten, so 'Chi' can
  // be kept while 'Bola' is still there.
  const aside = (await keyValue.keys('unreadable:')).find((key) => key.endsWith('fay:book'));
  expect(await keyValue.get(aside ?? '')).toContain('Bola');
});

test('what was entered without a network outlives a restart, wins over older rows, and is sent', async () => {
  send.mockRejectedValue(noNetwork);
  remove.mockRejectedValue(noNetwork);
  const offline = await open('cyn');
  expect(await saveRecord(offline, member, { id: 'T1', name: 'Ade' })).toBe('waiting');
  // The same id again: this replaces the waiting 'Ade', which is why only 'Ada' is sent later.
  expect(await saveRecord(offline, member, { id: 'T1', name: 'Ada' })).toBe('waiting');
  expect(await saveRecord(offline, member, { id: 'T9', name: 'New' })).toBe('waiting');
  expect(await removeRecord(offline, member, 'T2')).toBe('waiting');
  offline.close();

  const later = await open('cyn');
  // T1 has a waiting change and takes its new name in place, T2 waits to be removed and drops out,
  // T3 stays as loaded, and T9, which no row has, comes first.
  const loaded = ['T1', 'T2', 'T3'].map((id) => ({ id, name: 'Stored' }));
  expect(withUnsent(later, member, loaded)).toEqual([
    { id: 'T9', name: 'New' },
    { id: 'T1', name: 'Ada' },
    { id: 'T3', name: 'Stored' },
  ]);

  // The reset also forgets the failed calls, so the check below sees only what is sent from here
  // on.
  send.mockReset().mockResolvedValue();
  remove.mockResolvedValue();
  const isSent = new Promise<void>((resolve) => {
    later.store.subscribe(() => unsent.of(later).changes.length || resolve());
  });
  // The session is online already, so it has to go offline first for its return to be a change.
  setOnline(false);
  setOnline(true);
  await isSent;
  expect(send.mock.calls.map(([, record]) => record.name)).toEqual(['Ada', 'New']);
  expect(withUnsent(later, member, loaded)).toEqual(loaded);
});

test('what was asked for before a change was sent does not take it back', async () => {
  const workspace = await open('fay');
  let answerLate = (_names: string[]) => {};
  const late = new Promise<string[]>((resolve) => {
    answerLate = resolve;
  });
  // The first load hangs until `answerLate` is called; later ones give 'Ada' at once.
  const load = jest.fn(async () => ['Ada']).mockReturnValueOnce(late);
  const list = loader({
    ...{ what: 'names', inputs: () => [], load, changes: answersTo(member) },
    take: (_workspace, names) => book.change(workspace, { names }),
  });
  const stop = list.start(workspace, () => true);
  await saveRecord(workspace, member, { id: 'T1', name: 'Ada' });
  // This answer belongs to a load that began before T1 was sent, so it must be dropped in favour
  // of a newer load.
  answerLate(['Ade']);
  await new Promise(setImmediate);
  expect(book.of(workspace).names).toEqual(['Ada']);
  stop?.();
});

test('a refusal is told, and the stored rows come back', async () => {
  const workspace = await open('dan');
  send.mockRejectedValueOnce(new Error('Too old'));
  await expect(saveRecord(workspace, member, { id: 'T1' })).rejects.toThrow('Too old');
  expect(unsent.of(workspace).changes).toEqual([]);

  // This time the record waits, so the refusal comes during a later send, when no caller is there
  // to catch it. It has to show as an alert.
  send.mockRejectedValueOnce(noNetwork);
  await saveRecord(workspace, member, { id: 'T1' });
  send.mockRejectedValueOnce(new Error('Too old'));
  const reload = jest.fn();
  const isReloaded = new Promise<void>((resolve) => {
    workspace.onRefresh(async () => {
      reload();
      // One load belongs to the refresh itself, the other follows the refusal.
      if (reload.mock.calls.length === 2) resolve();
    });
  });
  await workspace.refresh();
  await isReloaded;
  expect(frame.of(workspace).alert).toMatchObject({
    title: 'Member not saved',
    message: 'Too old',
  });
});

test.each([
  ...[400, 404, 409, 413].map((status) => [status, 'ends, and those behind it are sent', []]),
  // Without a session, too often, in trouble, or from a page that has nothing to do with Orvanta.
  ...[401, 429, 500, 200].map((status) => [
    status,
    'waits, and so do those behind it',
    ['T1', 'T2'],
  ]),
] as [number, string, string[]][])('a change answered with %d %s', async (status, _, waiting) => {
  const workspace = await open(`gil${status}`);
  send.mockRejectedValue(noNetwork);
  for (const id of ['T1', 'T2']) await saveRecord(workspace, member, { id });
  send.mockReset().mockResolvedValue();
  // Only T1, the first in line, gets this answer. With 404 it is given up and T2 goes through,
  // leaving nothing; with 429 T2 isn't tried either, or it would have left the list.
  send.mockRejectedValueOnce(new ServerRefusal('No', 'x', status));
  await workspace.refresh();
  expect(unsent.of(workspace).changes.map(({ id }) => id)).toEqual(waiting);
  expect(frame.of(workspace).alert?.message).toBe(waiting.length ? undefined : 'No');
});

test('back closes what lies on top, then leads Home and to the choice of a side', async () => {
  const workspace = await open('eve');
  pressTab(workspace, 'sublet');
  frame.change(workspace, { clientDetail: 'C1' });
  // Four presses of back: the first closes C1, the second leads to the dashboard, the third clears
  // the side, and the fourth returns false as nothing is left to undo.
  const states = [0, 1, 2, 3].map(() => {
    const isHandled = goBack(workspace);
    const { clientDetail, activeTab, workspaceMode } = frame.of(workspace);
    return [isHandled, clientDetail, activeTab, workspaceMode];
  });
  expect(states).toEqual([
    [true, null, 'sublet', 'individual'],
    [true, null, 'dashboard', 'individual'],
    [true, null, 'dashboard', null],
    [false, null, 'dashboard', null],
  ]);
});

test('a tab is as it was left, until it is pressed again', async () => {
  const workspace = await open('uma');
  const covers = ['clientDetail', 'orderDetail'] as const;
  const shown = () => covers.map((name) => frame.of(workspace)[name]);
  pressTab(workspace, 'myOrders');
  frame.change(workspace, { clientDetail: 'C1' });
  pressTab(workspace, 'findTailor');
  expect(shown()).toEqual([null, null]);
  frame.change(workspace, { orderDetail: 'O1' });
  pressTab(workspace, 'myOrders');
  expect(shown()).toEqual(['C1', null]);
  // Unlike a press, this opens the tab afresh, so the O1 left there is gone.
  openTab(workspace, 'findTailor');
  expect(shown()).toEqual([null, null]);
  pressTab(workspace, 'myOrders');
  // The first press brings C1 back; the second, on the tab already showing, clears it.
  pressTab(workspace, 'myOrders');
  expect(shown()).toEqual([null, null]);
  // What was closed stays closed, also if people go Home from there.
  frame.change(workspace, { clientDetail: 'C1' });
  pressTab(workspace, 'findTailor');
  pressTab(workspace, 'myOrders');
  goBack(workspace);
  goBack(workspace);
  pressTab(workspace, 'myOrders');
  expect(shown()).toEqual([null, null]);
  // The other side has tabs of the same names.
  frame.change(workspace, { clientDetail: 'C1' });
  openTab(workspace, 'marketplace', 'business');
  pressTab(workspace, 'myOrders');
  expect(shown()).toEqual([null, null]);
});

test('a notification leads to its page, also if the workspace is open already', async () => {
  const workspace = await open('ida');
  frame.change(workspace, { clientDetail: 'C1' });
  await keptInbox.leave('BROVIK_PENDING_NOTIFICATION_TARGET', 'business_incoming_orders');
  setAppPhase('active');
  // Polls, since the target is taken some time after the app becomes active; the timer lets that
  // work run between checks.
  while (frame.of(workspace).activeTab !== 'businessOrders') {
    await new Promise((resolve) => setTimeout(resolve));
  }
  expect(frame.of(workspace)).toMatchObject({ workspaceMode: 'business', clientDetail: null });
});
