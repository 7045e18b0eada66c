/*
 * Plays a host with one place on the screen and checks that alerts pass through it one at a time.
 * The queue sets `screen`, `press` closes what is there, and the fake timers bring the next alert.
 * The waiting list outlives a queue, so what a test leaves behind is answered after it.
 */
import { type AlertRequest, brovikAlertAlert } from './alertBus';
import { type AlertQueue, openAlertQueue } from './alertQueue';

let screen: AlertRequest | null;
let queue: AlertQueue;

function openHost() {
  // A new queue calls back only if something waits, so the old value is cleared here.
  screen = null;
  queue = openAlertQueue((request) => {
    screen = request;
  });
}

function press() {
  if (screen) queue.close(screen, screen.buttons[0]);
}

function answerAll() {
  const titles = [];
  while (screen) {
    titles.push(screen.title);
    press();
    expect(screen).toBeNull();
    jest.runAllTimers();
  }
  return titles;
}

const raise = (title: string, onPress?: () => void) =>
  brovikAlertAlert(title, 'Words', [{ onPress }]);

beforeEach(() => {
  jest.useFakeTimers();
  openHost();
});

afterEach(() => {
  answerAll();
  queue.stop();
});

test('each alert is shown once, in order, also when a button raises another', () => {
  raise('first', () => raise('from the button'));
  raise('second');
  raise('third');
  expect(answerAll()).toEqual(['first', 'second', 'third', 'from the button']);
});

test('an alert on the screen is never replaced by the next one', () => {
  raise('first', () => {
    raise('second');
    raise('third');
  });
  // The button raises `second` while the closed card is still leaving, so it has to wait for the
  // timer.
  press();
  // A second tap finds an empty place.
  expect(screen).toBeNull();
  jest.runAllTimers();
  expect(screen?.title).toBe('second');
});

test('a second quick press does not answer anything else', () => {
  const answer = jest.fn();
  raise('first', answer);
  // Kept for the second press, as `screen` is null after the first.
  const first = screen as AlertRequest | null;
  if (!first) throw new Error('Nothing is shown.');
  queue.close(first, first.buttons[0]);
  queue.close(first, first.buttons[0]);
  expect(answer).toHaveBeenCalledTimes(1);
});

test('what waits is shown by the next host, before what was raised in between', () => {
  raise('first');
  raise('second');
  press();
  queue.stop();
  jest.runAllTimers();
  raise('third');

  // `second` is in the queue's own list and `third` in the bus's. The new host shows the former
  // before it registers, and registering brings the latter.
  openHost();
  expect(answerAll()).toEqual(['second', 'third']);
});
