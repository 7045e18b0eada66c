/*
 * Renders a lazy screen as the index route and follows it from a failed load to its content.
 */
import { fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { lazyScreen } from './lazyScreen';

const Card = () => <Text>the card</Text>;

test('a screen that could not be loaded can be tried again', async () => {
  // Only the first call rejects; the retry gets the card.
  const load = jest.fn(async () => Card).mockRejectedValueOnce(new Error('Offline'));
  renderRouter({ index: lazyScreen(load) }, { initialUrl: '/' });
  fireEvent.press(await screen.findByText('Try again'));
  expect(await screen.findByText('the card')).toBeTruthy();
});
