/*
 * Checks callLayout with a table of call states and a separate test for swapping. Each case lays a
 * few overrides over the idle state, so it names only the fields that matter to it. The table runs
 * unswapped and compares the stage and both videos.
 */
import type { RoomPerson } from '@/platform/calls/mediaRoom.types';
import { idleState } from '../../engine/call';
import type { CallEngineState } from '../../engine/callEngine.types';
import { callLayout } from './callLayout';

/**
 * Three separate objects with the same content: `toBe` compares identity, so it can tell which
 * track was chosen.
 */
const own = { kind: 'video' } as const;
const camera = { kind: 'video' } as const;
const screen = { kind: 'video' } as const;

/**
 * Has no camera and no screen, so cases add only the track they need.
 */
const other: RoomPerson = {
  visit: '1',
  identity: 'bob',
  name: 'Bob',
  microphone: 'on',
  camera: null,
  screen: null,
};

const group = { ovUserId: 'choir', isGroup: true };
const connected = { callState: 'connected' } as const;
const video = { isVideoCall: true, localVideoTrack: own };
const seen = { callParticipants: [{ ...other, camera }] };

/**
 * Name, state overrides, expected stage, then the expected large and small video.
 */
const cases: [
  string,
  Partial<CallEngineState>,
  ReturnType<typeof callLayout>['stage'],
  unknown[],
][] = [
  ['an audio call', connected, 'person', [null, null]],
  ['a called phone that joins', { ...video, callRole: 'receiver' }, 'joining', [null, own]],
  ['a caller who waits', { ...video, callRole: 'caller' }, 'ownCamera', [own, null]],
  ['a video call', { ...connected, ...video, ...seen }, 'otherCamera', [camera, own]],
  ['a camera that is off', { ...connected, ...video }, 'person', [null, own]],
  [
    'a video call of three people',
    { ...connected, ...video, callParticipants: [other, other] },
    'grid',
    [null, own],
  ],
  [
    'a video call of a group',
    { ...connected, ...video, callParticipants: [other], contact: group },
    'grid',
    [null, null],
  ],
  ['an offer of video', { ...connected, ...seen }, 'person', [null, null]],
  [
    'a shared screen in an audio call',
    { ...connected, callParticipants: [{ ...other, screen }] },
    'sharedScreen',
    [screen, null],
  ],
  [
    'a shared screen beside cameras',
    { ...connected, ...video, callParticipants: [{ ...other, camera, screen }] },
    'sharedScreen',
    [screen, own],
  ],
];

// The idle state supplies every field that a case leaves out.
test.each(cases)('%s has its layout', (_, state, stage, [large, small]) => {
  const layout = callLayout({ ...idleState, ...state }, false);
  expect(layout.stage).toBe(stage);
  // The videos look alike, so compare the objects themselves.
  expect(layout.large).toBe(large);
  expect(layout.small).toBe(small);
});

// Passes `isSwapped` as true throughout, to show when the wish is ignored.
test('only two cameras can be swapped', () => {
  const both = { ...idleState, ...connected, ...video, ...seen };
  expect(callLayout(both, true)).toMatchObject({ stage: 'ownCamera', canSwap: true });
  // Without an own track there is nothing to swap with, so the other camera stays large.
  expect(callLayout({ ...both, localVideoTrack: null }, true).stage).toBe('otherCamera');
  // A shared screen comes before the cameras, even when both are on.
  const sharing = { ...both, callParticipants: [{ ...other, camera, screen }] };
  expect(callLayout(sharing, true)).toMatchObject({ stage: 'sharedScreen', canSwap: false });
});
