import { runWork } from '@/areas/account/work/workItem';
import { liveList } from './liveList';

test('a list runs for staff only, keeps its rows through a failure, and is empty afterwards', () => {
  const stop = jest.fn();
  const listen = jest.fn((..._: Parameters<Parameters<typeof liveList<string>>[0]>) => stop);
  const { create, work } = liveList<string>(listen, 'Could not load cases');
  const store = create();
  const page = { showMsg: jest.fn(), keep: () => store as never };
  const run = runWork([work]);
  const update = (isConsoleEligible: boolean) =>
    run.update({ page, userId: '1', isConsoleEligible, isSuperAdmin: false });

  update(false);
  expect(listen).not.toHaveBeenCalled();
  update(true);
  const [onList, onError] = listen.mock.lastCall ?? [];
  onList?.(['a case']);
  onError?.(new Error('offline'));
  expect(page.showMsg).toHaveBeenCalledWith('Could not load cases');
  expect(store.getState()).toMatchObject({ rows: ['a case'], status: 'failed' });
  store.getState().retry();
  expect([listen.mock.calls.length, stop.mock.calls.length]).toEqual([2, 1]);
  update(false);
  expect(stop).toHaveBeenCalledTimes(2);
  expect(store.getState().rows).toEqual([]);
});
