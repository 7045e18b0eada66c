import { AndroidAudioTypePresets, AudioSession } from '@livekit/react-native';

import { setCallMode } from '../sound/audioMode';

/** Android's audio mode for calls, with echo cancellation and a choice of speakers. */
export const audioSession = {
  /** Whether people can choose between earpiece, loudspeaker and headset. */
  hasRoutes: true,
  async start(): Promise<void> {
    const audioTypeOptions = AndroidAudioTypePresets.communication;
    await AudioSession.configureAudio({ android: { audioTypeOptions } });
    await AudioSession.startAudioSession();
  },
  /** The names of the routes that are there, such as "bluetooth". */
  outputs: (): Promise<string[]> => AudioSession.getAudioOutputs(),
  async select(route: string): Promise<void> {
    await setCallMode({
      allowsRecording: true,
      playsInSilentMode: true,
      interruptionMode: 'mixWithOthers',
      shouldRouteThroughEarpiece: route !== 'speaker',
    });
    await AudioSession.selectAudioOutput(route);
  },
  async stop(): Promise<void> {
    await AudioSession.stopAudioSession();
    await setCallMode(null);
  },
};
