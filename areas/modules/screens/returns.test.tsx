/*
 * Mounts the Services screen and the two return routes in a test router, with a button in place of
 * the native wallet, and checks where each way in and out leads. Both tests start at `/services`,
 * push a route, let time pass and then read the screen. The wallet is recognised by its title, and
 * closed by the button or by leaving through `inbox`.
 */
import { router, Stack, Tabs } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';

import { inbox } from '@/navigation/inbox';
import { Text } from '@/ui/Text';
import { CofraFundingReturn } from './CofraFundingReturn';
import { FeatureReturnRoute } from './FeatureReturnRoute';
import { ServicesScreen } from './ServicesScreen';

const walletTitle = 'The open wallet';

// Jest hoists this call above the imports and the constants, so the factory requires `Button`
// itself and repeats the title instead of reading `walletTitle`.
jest.mock('@/areas/wallet/screens/CofraNative', () => {
  const { Button } = jest.requireActual('@/ui/Button');
  return {
    CofraNative: ({ onClose }: { onClose: () => void }) => (
      <Button label="The open wallet" accessibilityLabel="Back" onPress={onClose} />
    ),
  };
});

function openServices() {
  renderRouter(
    {
      _layout: () => <Stack />,
      '(tabs)/_layout': () => <Tabs />,
      '(tabs)/index': () => null,
      '(tabs)/services': ServicesScreen,
      '(tabs)/messages': () => <Text>The chats</Text>,
      'feature-return': FeatureReturnRoute,
      'cofra/funding': CofraFundingReturn,
    },
    { initialUrl: '/services' },
  );
}

/** The router's tests use fake timers. */
const pass = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));

test('a feature and a payment lead to the wallet, over the tabs that were open', async () => {
  openServices();
  await pass(10);
  expect(screen.queryByText(walletTitle)).toBeNull();

  act(() => router.push('/feature-return?target=cofra'));
  await pass(10);
  // Hidden elements count too: a second label would mean that the route had opened another set of
  // tabs over the first.
  expect(screen.getAllByText('Services', { includeHiddenElements: true })).toHaveLength(1);
  expect(screen.getByText(walletTitle)).toBeTruthy();
  fireEvent.press(screen.getByLabelText('Back'));
  await pass(10);
  expect(screen.queryByText(walletTitle)).toBeNull();

  act(() => router.push('/cofra/funding'));
  expect(screen.getByText('Returning to Cofra...')).toBeTruthy();
  // The text above is there at once, the wallet only after a wait that these 260 ms outlast.
  await pass(260);
  expect(screen.getByText(walletTitle)).toBeTruthy();

  // Paid: whoever came from a chat is led back to it.
  act(() => inbox.leave({ pendingPaymentReturn: { conversationId: 'a chat' } }));
  await pass(10);
  // Includes hidden elements, because the wallet must be gone and not just covered by the chats.
  expect(screen.queryByText(walletTitle, { includeHiddenElements: true })).toBeNull();
  expect(screen.getByText('The chats')).toBeTruthy();
  expect(inbox.look('pendingMessageConvId')).toBe('a chat');
});

test('the search of a notification lasts until the person leaves the modules', async () => {
  openServices();
  const searched = () => screen.getByPlaceholderText('Search services').props.value;
  // The second round pushes the same search again, which must work although the first was cleared.
  for (let notice = 1; notice <= 2; notice += 1) {
    act(() => router.push('/services?search=Kelbo'));
    await pass(10);
    expect(searched()).toBe('Kelbo');
    act(() => router.navigate('/messages'));
    await pass(10);
    act(() => router.navigate('/services'));
    await pass(10);
    expect(searched()).toBe('');
  }
});
