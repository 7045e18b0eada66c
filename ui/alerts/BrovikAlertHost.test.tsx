/*
 * Runs the alert host together with the real alert bus: an alert is raised by a function call,
 * answered through the screen, and then has to be gone.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { type AlertButton, brovikAlertAlert } from '@/base/alerts/alertBus';
import BrovikAlertHost from './BrovikAlertHost';

/**
 * Stands for the system's back action: the event climbs from the title to the nearest ancestor
 * that handles it.
 */
const goBack = () => fireEvent(screen.getByText('Delete it?'), 'requestClose');

test.each<[string, AlertButton[], string]>([
  [
    'cancels',
    [
      { text: 'Delete', style: 'destructive' },
      { text: 'Keep', style: 'cancel' },
    ],
    'Keep',
  ],
  ['answers as the first button', [{ text: 'Delete', style: 'destructive' }, {}], 'Delete'],
])('back %s, and takes the card away', (_what, buttons, expected) => {
  // Each button reports its own text, so the exact list of calls shows that one answer ran, and
  // only once.
  const answered = jest.fn();
  render(<BrovikAlertHost />);
  act(() =>
    brovikAlertAlert(
      'Delete it?',
      'It cannot be undone.',
      buttons.map((button) => ({ ...button, onPress: () => answered(button.text) })),
    ),
  );
  goBack();
  expect(answered.mock.calls).toEqual([[expected]]);
  expect(screen.queryByText('Delete it?')).toBeNull();
});

test('an alert without buttons says OK and closes', () => {
  render(<BrovikAlertHost />);
  act(() => brovikAlertAlert('Saved', 'Your card was published.', [], {}, { brand: 'cofra' }));
  expect(screen.getByText('Cofra')).toBeTruthy();
  fireEvent.press(screen.getByRole('button', { name: 'OK' }));
  expect(screen.queryByText('Saved')).toBeNull();
});
