import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { DeviceEventEmitter, Text } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { useBack } from '@/navigation/useBack';
import { setAppPhase } from '@/platform/app/appState.memory';
import type { FeatureBridge } from '@/platform/modules/featureBridge.types';
import { keyValue } from '@/platform/storage/keyValue';
import { useOnlineAccess } from '@/server/access';
import { supabase } from '@/server/client';
import { useAppStore } from '@/store/appStore';
import type { Feature } from './Feature';
import { FeatureFrame } from './FeatureFrame';

const ann = '11111111-1111-4111-8111-111111111111';
const bob = '22222222-2222-4222-8222-222222222222';

const mockBridge = { closeFeature: jest.fn(async () => {}) } satisfies FeatureBridge;

jest.mock('@/platform/modules/featureBridge', () => ({ findFeatureBridge: () => mockBridge }));

/** The server knows each session by its token. */
const owners: Record<string, string> = { 'ann-1': ann, 'bob-1': bob };

const storedAccount = (id: string, name: string, apiSessionToken: string) =>
  JSON.stringify({ state: { user: { uid: id, ovUserId: id, name, apiSessionToken } }, version: 0 });

const signIn = (id: string, name: string, token: string) =>
  keyValue.set('orvanta-store', storedAccount(id, name, token));

function Orders() {
  const name = useAppStore(({ user }) => user?.name);
  const isOnline = useOnlineAccess();
  const [found, setFound] = useState('');
  async function load() {
    const { data } = await supabase.from('orders').select('title').single();
    setFound(data?.title);
    brovikAlertAlert('Orders', `You have ${data?.title}.`);
  }
  return (
    <>
      <Text>{`Orders of ${name}`}</Text>
      {isOnline && <Text onPress={load}>Load</Text>}
      {found !== '' && <Detail onClose={() => setFound('')} />}
    </>
  );
}

function Detail({ onClose }: { onClose: () => void }) {
  const [isHintShown, setHintShown] = useState(true);
  useBack(onClose);
  return (
    <>
      <Text>Detail</Text>
      {isHintShown && <Hint onClose={() => setHintShown(false)} />}
    </>
  );
}

function Hint({ onClose }: { onClose: () => void }) {
  useBack(onClose);
  return <Text>Hint</Text>;
}

const feature: Feature = {
  name: 'Orders',
  component: 'OrdersFeature',
  bridgeName: 'KelboFeatureBridge',
  handOffWarning: '[Orders] handoff failed',
  Content: Orders,
};

const pressBack = () => act(async () => DeviceEventEmitter.emit('hardwareBackPress'));
const comeToFront = () => act(async () => setAppPhase('active'));

beforeEach(() => {
  globalThis.fetch = async (url, options) => {
    const token = new Headers(options?.headers).get('x-orvanta-session') ?? '';
    const isSessionCheck = String(url).endsWith('/rpc/orvanta_session_user_id');
    const reply = isSessionCheck ? (owners[token] ?? null) : { title: `orders of ${token}` };
    return new Response(JSON.stringify(reply), { headers: { 'content-type': 'application/json' } });
  };
});

test('a feature asks the server as the signed-in person, shows an alert and goes back', async () => {
  await signIn(ann, 'Ann', 'ann-1');
  render(<FeatureFrame feature={feature} />);
  fireEvent.press(await screen.findByText('Load'));
  await screen.findByText('You have orders of ann-1.');
  fireEvent.press(screen.getByRole('button', { name: 'OK' }));
  expect(screen.queryByText('You have orders of ann-1.')).toBeNull();

  await pressBack();
  expect(screen.queryByText('Hint')).toBeNull();
  expect(screen.getByText('Detail')).toBeTruthy();
  await pressBack();
  expect(screen.queryByText('Detail')).toBeNull();
  expect(mockBridge.closeFeature).not.toHaveBeenCalled();
  await pressBack();
  expect(mockBridge.closeFeature).toHaveBeenCalledTimes(1);
});

test('it follows the main app to another person, and says when the session has ended', async () => {
  await signIn(ann, 'Ann', 'ann-1');
  render(<FeatureFrame feature={feature} />);
  fireEvent.press(await screen.findByText('Load'));
  await screen.findByText('Detail');

  await signIn(bob, 'Bob', 'bob-1');
  await comeToFront();
  await screen.findByText('Orders of Bob');
  expect(screen.queryByText('Detail')).toBeNull();

  const stored = storedAccount(bob, 'Bob', 'ended');
  await keyValue.set('orvanta-store', stored);
  await comeToFront();
  await screen.findByText('Your session has ended');
  expect(screen.queryByText('Orders of Bob')).toBeNull();
  useAppStore.getState().setTheme('light');
  await comeToFront();
  expect(await keyValue.get('orvanta-store')).toBe(stored);

  await signIn(bob, 'Bob', 'bob-1');
  await comeToFront();
  await screen.findByText('Orders of Bob');
  await keyValue.remove('orvanta-store');
  await comeToFront();
  await screen.findByText('Your session has ended');
});
