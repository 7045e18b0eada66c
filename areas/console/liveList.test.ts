/*
 * Checks when a live list starts, stops and refuses, by driving its work through `runWork` the way
 * a screen would. Each `update` passes the current situation, and the list's store shows the
 * outcome. The listeners are mocks, so no server is involved.
 */
import { runWork } from '@/areas/account/work/workItem';
import { useAppStore } from '@/store/appStore';
import { liveList } from './liveList';
import { notYourRole } from './roles';

test('a list runs for staff only, and is empty afterwards', () => {
  const stop = jest.fn();
  // Reports its rows at once, before `stop` has even been returned, so a list has to cope with an
  // answer that early.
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
  // Losing access has to end the listener and also remove the rows that were already loaded.
  update(false);
  expect(stop).toHaveBeenCalledTimes(1);
  expect(list.store.getState().rows).toEqual([]);
});

test('a role that may not see a list reads that, in place of an empty one', () => {
  // Never reports anything, since only whether it was started matters here.
  const listen = jest.fn(() => () => {});
  const { of: listOf, work } = liveList(listen, '', { readers: ['finance_admin'] });
  const page = { showMsg: jest.fn() };
  const now = { page, userId: '1', isSuperAdmin: false };
  const run = runWork([work]);
  const { setUser } = useAppStore.getState();
  // The role is set in the app's store, because `update` has no field for it. That has to come
  // first, so that the update finds the new role.
  const appoint = (role: string) => {
    setUser({ uid: '1', ovUserId: '1', adminRoles: [role] });
    run.update({ ...now, isConsoleEligible: true, isConsoleShown: true });
  };
  appoint('auditor');
  expect(listOf(page).store.getState()).toMatchObject({ status: 'refused', problem: notYourRole });
  // The refusal comes without starting the listener, so nothing is requested for this role.
  expect(listen).not.toHaveBeenCalled();
  // Written with capitals, to show that roles are compared without regard to letter case.
  appoint('Finance_Admin');
  expect(listen).toHaveBeenCalledTimes(1);
  // Ends the list that is still running, so that it doesn't outlive the test.
  run.stop();
});
