import { runWork } from '@/areas/account/work/workItem';
import { liveList } from './liveList';

test('a list runs for staff only, and is empty afterwards', () => {
  const stop = jest.fn();
  const listen = jest.fn((onList: (rows: string[]) => void) => {
    onList(['a case']);
    return stop;
  });
  const { of: listOf, work } = liveList<string>(listen, 'Could not load cases');
  const page = { showMsg: jest.fn() };
  const list = listOf(page);
  const run = runWork([work]);
  const update = (isConsoleEligible: boolean) =>
    run.update({
      page,
      userId: '1',
      isConsoleEligible,
      isSuperAdmin: false,
      isConsoleShown: true,
    });

  update(false);
  expect(listen).not.toHaveBeenCalled();
  update(true);
  expect(list.store.getState().rows).toEqual(['a case']);
  update(false);
  expect(stop).toHaveBeenCalledTimes(1);
  expect(list.store.getState().rows).toEqual([]);
});
