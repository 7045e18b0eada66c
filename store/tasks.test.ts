import { type AlertRequest, setBrovikAlertPresenter } from '@/base/alerts/alertBus';
import { useAppStore } from './appStore';
import { createTasks } from './tasks';

function held() {
  let end = () => {};
  let fail = (_error: Error) => {};
  const promise = new Promise<void>((resolve, reject) => {
    end = resolve;
    fail = reject;
  });
  return { promise, end, fail };
}

const signIn = (ovUserId: string) => useAppStore.setState({ user: { uid: ovUserId, ovUserId } });
const failure = 'The invoice could not be paid.';

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  signIn('ann');
});

test('a task runs once at a time for its record, and says why it has failed', async () => {
  const tasks = createTasks();
  const payment = held();
  const first = tasks.run({ key: 'a', failure }, () => payment.promise);
  const again = jest.fn();
  expect(await tasks.run({ key: 'a', failure }, again)).toBe(false);
  expect(again).not.toHaveBeenCalled();
  expect(await tasks.run({ key: 'b', failure }, async () => {})).toBe(true);
  expect(tasks.store.getState().busy).toEqual(['a']);

  payment.fail(new Error('This invoice has been paid already.'));
  expect(await first).toBe(false);
  expect(tasks.store.getState()).toMatchObject({
    busy: [],
    problems: { a: 'This invoice has been paid already.' },
  });
  await tasks.run({ key: 'a', failure }, async () => {
    throw new TypeError('x is not a function');
  });
  expect(tasks.store.getState().problems.a).toBe(failure);
  await tasks.run({ key: 'a', failure }, async () => {});
  expect(tasks.store.getState().problems.a).toBe('');
});

test('after the screen has closed nothing goes on, but an alert still tells of a failure', async () => {
  const alerts: AlertRequest[] = [];
  setBrovikAlertPresenter((alert) => alerts.push(alert));
  const tasks = createTasks();
  const options = { failure, alertTitle: 'Not paid' };

  const [saved, refused, foreign] = [held(), held(), held()];
  const runs = [
    tasks.run({ ...options, key: 'a' }, () => saved.promise),
    tasks.run({ ...options, key: 'b' }, () => refused.promise),
    tasks.run({ ...options, key: 'c' }, () => foreign.promise),
  ];
  tasks.close();
  saved.end();
  refused.fail(new Error('There is not enough money.'));
  expect(await Promise.all(runs.slice(0, 2))).toEqual([false, false]);
  expect(alerts).toMatchObject([{ title: 'Not paid', message: 'There is not enough money.' }]);

  signIn('ben');
  foreign.fail(new Error('There is not enough money.'));
  await runs[2];
  expect(alerts).toHaveLength(1);
});
