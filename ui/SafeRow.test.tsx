/*
 * Follows one row from a record that fails to one that draws.
 */
import { render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';

import { onUncaughtError } from '@/platform/app/uncaughtErrors';
import { SafeRow } from './SafeRow';

test('a record that can’t be drawn is reported, and its row is free for another one', async () => {
  // React logs errors that a boundary catches, which would clutter the test's output.
  jest.spyOn(console, 'error').mockImplementation();
  const reported = jest.fn();
  const stopListening = onUncaughtError(reported);
  const rowOf = (record: { name?: string }) => (
    <SafeRow of={record}>{() => <Text>{record.name!.trim()}</Text>}</SafeRow>
  );
  // Without a name, `trim` throws while the row is drawn; the `!` only quiets the type checker.
  render(rowOf({}));
  expect(screen.getByText('This entry can’t be shown.')).toBeTruthy();
  await waitFor(() => expect(reported).toHaveBeenCalledTimes(1));
  screen.rerender(rowOf({ name: 'Ada' }));
  expect(screen.getByText('Ada')).toBeTruthy();
  stopListening();
});
