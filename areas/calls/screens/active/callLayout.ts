import type { VideoTrack } from '@/platform/calls/mediaRoom.types';
import type { CallEngineState } from '../../engine/callEngine.types';

/** What fills the screen of a call: a name with its picture, one of the videos, or all of them. */
type CallStage = 'joining' | 'person' | 'sharedScreen' | 'grid' | 'ownCamera' | 'otherCamera';

type LayoutState = Pick<
  CallEngineState,
  'callRole' | 'callState' | 'contact' | 'isVideoCall' | 'localVideoTrack' | 'callParticipants'
>;

interface CallLayout {
  stage: CallStage;
  /** The video that fills the screen. */
  large: VideoTrack | null;
  /** The one that floats above. */
  small: VideoTrack | null;
  /** A press on the small video exchanges the two. */
  canSwap: boolean;
}

/** Chooses what the screen shows. The first rule that applies wins. */
export function callLayout(state: LayoutState, isSwapped: boolean): CallLayout {
  const { callParticipants: others, localVideoTrack: own, isVideoCall } = state;
  const isConnected = state.callState === 'connected';
  const screen = others.find((person) => person.screen)?.screen ?? null;
  const camera = others.find((person) => person.camera)?.camera ?? null;
  const isGroup = state.contact?.isGroup === true;
  // In a group, people see themselves among the others.
  const hasGrid = isConnected && others.length > (isGroup ? 0 : 1);
  const canSwap = isVideoCall && Boolean(camera && own && !screen && !hasGrid);

  const rules: [CallStage, boolean][] = [
    ['joining', !isConnected && state.callRole === 'receiver'],
    ['sharedScreen', screen !== null],
    ['person', !isVideoCall],
    ['grid', hasGrid],
    ['ownCamera', canSwap && isSwapped],
    ['otherCamera', camera !== null],
    // Callers see themselves until somebody answers.
    ['ownCamera', !isConnected && own !== null],
  ];
  const stage = rules.find(([, applies]) => applies)?.[0] ?? 'person';

  const videos: Partial<Record<CallStage, VideoTrack | null>> = {
    sharedScreen: screen,
    ownCamera: own,
    otherCamera: camera,
  };
  return {
    stage,
    large: videos[stage] ?? null,
    small: stage === 'ownCamera' ? camera : isGroup && isConnected ? null : own,
    canSwap,
  };
}
