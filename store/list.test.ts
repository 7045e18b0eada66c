import { useAppStore } from './appStore';
import { createList } from './list';

const failure = 'The orders could not be loaded.';
const settled = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  useAppStore.setState({ user: { uid: 'ann', ovUserId: 'ann' }, networkAvailable: true });
});

test('the copy on the phone shows until the server answers, and through a failure', async () => {
  const load = jest.fn<Promise<string[]>, []>().mockRejectedValue(new Error('Failed to fetch'));
  const list = createList({ failure, load, cached: async () => ['old'] });
  list.open();
  await settled();
  expect(list.store.getState()).toMatchObject({
    rows: ['old'],
    status: 'offline',
    problem: 'No internet connection. Check your connection and try again.',
  });
  const reloading = list.reload();
  expect(list.store.getState().status).toBe('offline');
  await reloading;

  // It loads by itself when the phone is connected again.
  load.mockResolvedValue(['new']);
  useAppStore.setState({ networkAvailable: false });
  useAppStore.setState({ networkAvailable: true });
  await settled();
  expect(list.store.getState()).toMatchObject({ rows: ['new'], status: 'ready', problem: '' });

  load.mockRejectedValue(Object.assign(new Error('Only the owner sees orders.'), { status: 403 }));
  await list.refresh();
  expect(list.store.getState()).toMatchObject({
    rows: [],
    status: 'refused',
    problem: 'Only the owner sees orders.',
  });
});

test('a list that a weak line has lost loads by itself, as nothing tells when the line is better', async () => {
  jest.useFakeTimers();
  const load = jest.fn<Promise<string[]>, []>().mockResolvedValue(['new']);
  load.mockRejectedValueOnce(new Error('Network request timed out'));
  const list = createList({ failure, load });
  const close = list.open();
  await jest.advanceTimersByTimeAsync(0);
  expect(list.store.getState().status).toBe('failed');
  await jest.advanceTimersByTimeAsync(60_000);
  expect(list.store.getState()).toMatchObject({ rows: ['new'], status: 'ready' });
  expect(load).toHaveBeenCalledTimes(2);
  close();
  jest.useRealTimers();
});

test('pages follow each other, and a refresh keeps as many as there are', async () => {
  const first = { rows: [1, 2], next: 'b' };
  const later = new Map([
    ['b', { rows: [3, 4], next: 'c' }],
    ['c', { rows: [5], next: '' }],
  ]);
  const load = async (from = '') => later.get(from) ?? first;
  const list = createList({ failure, load });
  const rows = () => list.store.getState().rows;
  list.open();
  await list.refresh();
  await Promise.all([list.loadMore(), list.loadMore()]);
  expect(rows()).toEqual([1, 2, 3, 4]);
  first.rows = [0, 1, 2];
  await list.refresh();
  expect(rows()).toEqual([0, 1, 2, 3, 4]);
  await list.loadMore();
  expect(list.store.getState()).toMatchObject({ rows: [0, 1, 2, 3, 4, 5], hasMore: false });
});

test('what the person changes meanwhile is not undone by an older answer', async () => {
  const stored = ['a', 'b'];
  const list = createList({
    failure,
    async load() {
      const rows = [...stored];
      await settled();
      return rows;
    },
  });
  list.open();
  await list.refresh();
  const loading = list.refresh();
  await Promise.resolve();
  stored.shift();
  list.change((rows) => rows.filter((row) => row !== 'a'));
  const seen: (readonly string[])[] = [];
  list.store.subscribe(({ rows }) => seen.push(rows));
  await loading;
  expect(seen).toEqual([['b']]);
});

test('a list that is followed begins anew on retry; nothing arrives after its end or for others', async () => {
  const stop = jest.fn();
  let deliver = (_rows: string[]) => {};
  let fail = (_error: Error) => {};
  const follow = jest.fn((onRows: typeof deliver, onError: typeof fail) => {
    deliver = onRows;
    fail = onError;
    return stop;
  });
  const list = createList<string>({ failure, follow });
  const close = list.open();
  deliver(['a']);
  fail(new Error(''));
  expect(list.store.getState()).toMatchObject({ rows: ['a'], status: 'failed', problem: failure });
  await list.refresh();
  expect([follow.mock.calls.length, stop.mock.calls.length]).toEqual([2, 1]);

  useAppStore.setState({ user: { uid: 'ben', ovUserId: 'ben' } });
  deliver(["Ann's"]);
  close();
  expect(stop).toHaveBeenCalledTimes(2);
  expect(list.store.getState().rows).toEqual(['a']);
});
