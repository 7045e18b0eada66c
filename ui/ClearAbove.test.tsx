/*
 * Checks which top inset reaches a page inside `ClearAbove`, and which one reaches an `Overlay`
 * opened from that page.
 */
import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

import { ClearAbove, usePhoneInsets } from './ClearAbove';
import { Overlay } from './Overlay';

const Room = ({ of }: { of: string }) => (
  <Text>{`${of}: ${useSafeAreaInsets().top}, ${usePhoneInsets().top}`}</Text>
);

test('a page below a header leaves no room for the status bar, but what it opens over the screen does', () => {
  render(
    <SafeAreaInsetsContext value={{ top: 32, right: 0, bottom: 48, left: 0 }}>
      <ClearAbove>
        <Room of="page" />
        <Overlay>
          <Room of="overlay" />
        </Overlay>
      </ClearAbove>
    </SafeAreaInsetsContext>,
  );
  // First the safe area, then the phone's own inset. `getByText` throws if nothing matches, so
  // these calls are the assertions.
  screen.getByText('page: 0, 32');
  screen.getByText('overlay: 32, 32');
});
