/*
 * Draws the day of `useHour` and moves a fake clock from 23:59:30 over midnight: the look that
 * comes each minute must redraw it as the next day.
 */
import { act, render, screen } from '@testing-library/react-native';
import { AppState, Text } from 'react-native';

import { dayOf } from '@/base/dates';
import { useHour } from './useHour';

const Today = () => <Text>{dayOf(useHour())}</Text>;

test('a screen that is open at midnight shows the new day', () => {
  jest.useFakeTimers({ now: new Date(2027, 0, 31, 23, 59, 30) });
  AppState.currentState = 'active';
  render(<Today />);
  expect(screen.getByText('2027-01-31')).toBeTruthy();
  act(() => jest.advanceTimersByTime(60_000));
  expect(screen.getByText('2027-02-01')).toBeTruthy();
});
