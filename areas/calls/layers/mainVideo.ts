import type { VideoTrack } from '@/platform/calls/mediaRoom.types';
import type { CallEngineState } from '../engine/callEngine.types';

type Videos = Pick<CallEngineState, 'callParticipants' | 'isVideoCall' | 'localVideoTrack'>;

/** The video for small views: a shared screen, somebody else's camera or the own one. */
export function mainVideo(state: Videos): VideoTrack | null {
  const { callParticipants: others, isVideoCall, localVideoTrack } = state;
  const screen = others.find((person) => person.screen)?.screen;
  // In an audio call, a camera is only an offer.
  const camera = isVideoCall ? others.find((person) => person.camera)?.camera : null;
  return screen ?? camera ?? localVideoTrack;
}
