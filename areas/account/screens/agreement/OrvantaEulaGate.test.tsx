/*
 * Renders the gate and drives its card with made-up layout and scroll events, since no real layout
 * happens in a test. The two cases cover a text longer than the card and one that fits, and
 * through them the saving of the acceptance, a double press and a failed write.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ScrollView } from 'react-native';

import { keyValue } from '@/platform/storage/keyValue';
import { hasAcceptedCurrentOrvantaEula, ORVANTA_EULA_STORAGE_KEY } from '../../agreement/eula';
import OrvantaEulaGate from './OrvantaEulaGate';

jest.mock('@/platform/links/browser');

/**
 * Gives null while the button is absent, so the tests can check for that too.
 */
const acceptButton = () => screen.queryByRole('button', { name: 'Accept & Continue' });

function showDocument(contentHeight: number) {
  const onAccepted = jest.fn();
  render(<OrvantaEulaGate onAccepted={onAccepted} />);
  // Index 1 is the agreement card, as another ScrollView comes before it in the tree.
  const card = screen.UNSAFE_getAllByType(ScrollView)[1];
  if (!card) throw new Error('The agreement has no card.');
  fireEvent(card, 'layout', { nativeEvent: { layout: { height: 500 } } });
  fireEvent(card, 'contentSizeChange', 350, contentHeight);
  const scrollTo = (y: number) =>
    fireEvent.scroll(card, {
      nativeEvent: {
        contentOffset: { y },
        contentSize: { height: contentHeight },
        layoutMeasurement: { height: 500 },
      },
    });
  return { onAccepted, scrollTo };
}

test('only who has seen the end can accept, and once is enough', async () => {
  const { onAccepted, scrollTo } = showDocument(4000);
  // 4000 - 500 - 3475 leaves 25 points, one more than the tolerance of 24. The next scroll leaves
  // exactly 24 and counts, and going back to 0 doesn't undo it.
  scrollTo(3475);
  expect(acceptButton()).toBeNull();
  scrollTo(3476);
  scrollTo(0);

  await ORVANTA_EULA_STORAGE_KEY.set('declined');
  expect(await hasAcceptedCurrentOrvantaEula()).toBe(false);
  // One captured handler is called twice within a single act, so the second call can't rely on a
  // rendered busy state to stop it.
  const press = acceptButton()?.props.onClick;
  await act(async () => {
    press();
    press();
  });
  expect(onAccepted).toHaveBeenCalledTimes(1);
  expect(await hasAcceptedCurrentOrvantaEula()).toBe(true);
});

test('a text that fits needs no scrolling, and a failure can be tried again', async () => {
  // 480 - 500 is below zero, so the end counts as reached without a scroll event.
  const { onAccepted } = showDocument(480);
  // Rejects the first write alone. The second press then reaches the real storage.
  const write = jest.spyOn(keyValue, 'set').mockRejectedValueOnce(new Error('disk full'));
  const button = acceptButton();
  if (!button) throw new Error('There is no way to accept.');
  await act(async () => fireEvent.press(button));
  expect(screen.getByText(/could not record your acceptance/)).toBeTruthy();
  expect(write).toHaveBeenCalledTimes(1);
  expect(onAccepted).not.toHaveBeenCalled();

  await act(async () => fireEvent.press(button));
  expect(screen.queryByText(/could not record your acceptance/)).toBeNull();
  expect(onAccepted).toHaveBeenCalledTimes(1);
});
