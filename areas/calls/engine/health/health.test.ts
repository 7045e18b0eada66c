/*
 * Plays calls between two simulated phones on a clock that the tests move, and compares the
 * notices that both people see. The tests change bob's health values or store directly, then let a
 * ten-second report interval pass, or no time at all where a store change must trigger the report.
 * The last group cuts bob off after different events and reads the reason that ann is given.
 */
import { loseConnection, peopleIn } from '@/platform/calls/mediaRoom.memory';
import { setAudioOutput } from '../controls';
import { openPhones } from '../testing/phones';
import type { DeviceHealth } from './health.types';

/**
 * Resolves with a connected call. Passing zero time lets the first health report go out, which
 * later reports are compared with. In notices(), ann's text comes first and bob's second, with ''
 * for none.
 */
async function openCall(isVideo = false) {
  const { clock, ann, bob } = openPhones();
  await ann.call('bob', isVideo);
  await bob.answer();
  await clock.pass(0);
  const notices = () =>
    [ann, bob].map(({ engine }) => engine.store.getState().participantNotice?.text ?? '');
  const room = ann.engine.call?.id ?? '';
  return { clock, ann, bob, notices, loseBob: () => loseConnection(room, 'bob'), room };
}

// Failed health reports log a warning, and the silence case below causes them on purpose.
beforeAll(() => {
  jest.spyOn(console, 'warn').mockImplementation();
});

test('both people learn once of what may disturb the call', async () => {
  const { clock, bob, notices } = await openCall();
  const lostMicrophone = [
    'The other person’s microphone access is unavailable.',
    'Microphone access was lost. The other person may not hear you.',
  ];
  // Each change is merged into bob.health, so earlier values last: charging stays true from the
  // fifth step on and keeps the battery quiet. At 14% ann's phone notes the level 15, so 13% says
  // nothing; 4% moves the level to 5, and 12% moves it back to 15 with a new notice. An empty
  // network type is unknown, so CELLULAR after it is no change.
  const steps: [Partial<DeviceHealth>, string[]][] = [
    [{ batteryPercent: 14 }, ['The other person’s battery is low — 14%.', '']],
    [{ batteryPercent: 13 }, ['', '']],
    [
      { batteryPercent: 4 },
      ['The other person’s battery is critically low — 4%. The call may end soon.', ''],
    ],
    [{ batteryPercent: 12 }, ['The other person’s battery is low — 12%.', '']],
    [{ batteryPercent: 3, charging: true }, ['', '']],
    [
      { networkType: 'CELLULAR' },
      [
        'The other person changed networks. Stabilising the call…',
        'Your network changed. Stabilising the call…',
      ],
    ],
    [{ networkType: '' }, ['', '']],
    [{ networkType: 'CELLULAR' }, ['', '']],
    // Only the last of several shows.
    [
      { powerSaveMode: true, thermalStatus: 'severe' },
      [
        'The other person’s phone is running hot. Video performance may be reduced.',
        'Your phone is running hot. Video performance may be reduced.',
      ],
    ],
    [{ thermalStatus: 'severe' }, ['', '']],
    // This can't wait, so it is repeated.
    [{ microphonePermission: false }, lostMicrophone],
    [{}, lostMicrophone],
  ];
  for (const [change, texts] of steps) {
    Object.assign(bob.health, change);
    await clock.pass(10_000);
    expect(notices()).toEqual(texts);
  }
});

test('a headset that is gone gives the call back to the phone', async () => {
  const { clock, ann, bob, notices } = await openCall();
  bob.engine.device.findAudioRoutes = async () => ({
    ...bob.engine.store.getState().audioRoutes,
    bluetooth: true,
  });
  await setAudioOutput(bob.engine, 'bluetooth');
  // Lets a report go out while the headset is still there. A headset counts as lost only if the
  // preceding report saw it as available.
  await clock.pass(0);
  bob.health.bluetoothAvailable = false;
  // Doesn't wait for the next message.
  bob.engine.store.setState({ callQuality: 'poor' });
  await clock.pass(0);
  expect(bob.engine.store.getState().audioRoute).toBe('earpiece');
  expect(notices()[1]).toBe('Bluetooth audio disconnected. Switched to phone audio.');
  expect(ann.engine.store.getState().remoteCallHealth).toMatchObject({
    internetQuality: 'poor',
    bluetoothAvailable: false,
  });
});

test('a camera that the phone has taken away is off', async () => {
  const { clock, bob, notices, room } = await openCall(true);
  bob.health.cameraPermission = false;
  await clock.pass(10_000);
  expect(notices()).toEqual([
    'The other person’s camera access is unavailable.',
    'Camera access was lost. Video has been stopped.',
  ]);
  expect(peopleIn(room).find(({ identity }) => identity === 'bob')?.camera).toBeNull();
  // After the loss bob's phone no longer wants the camera, so the second report doesn't find it
  // lost and sends cameraPermission as true. That is why neither text returns, unlike those about
  // the microphone.
  await clock.pass(10_000);
  expect(notices()).toEqual(['', '']);
});

type OpenCall = Awaited<ReturnType<typeof openCall>>;

test.each([
  ['nothing', async () => {}, 'bob disconnected unexpectedly.'],
  [
    'a mobile call',
    async ({ clock, bob }: OpenCall) => {
      bob.engine.device.takeMobileCall = async () => true;
      await clock.pass(10_000);
    },
    'The call disconnected after a mobile call reached bob.',
  ],
  [
    'a weak connection',
    async ({ clock, bob }: OpenCall) => {
      bob.engine.store.setState({ callQuality: 'poor' });
      await clock.pass(0);
    },
    'bob disconnected after experiencing a poor internet connection.',
  ],
  [
    'silence',
    async ({ clock, bob }: OpenCall) => {
      // The report now fails before anything is sent, so ann's last message from bob is the one at
      // the start. After 20 seconds that exceeds the 18-second limit.
      bob.engine.device.readHealth = () => Promise.reject(new Error('The phone hangs.'));
      await clock.pass(20_000);
    },
    'bob’s Orvanta or device stopped responding unexpectedly.',
  ],
])('somebody who is gone after %s is explained', async (_, happen, text) => {
  const call = await openCall();
  await happen(call);
  // Ann's phone shows the reason during this call, so no time has to pass before it is read.
  call.loseBob();
  expect(call.notices()[0]).toBe(text);
});
