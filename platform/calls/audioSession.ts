import { AndroidAudioTypePresets, AudioSession } from '@livekit/react-native';

/**
 * Android's audio mode for calls, with echo cancellation and a choice of speakers. During a call, nothing
 * else may change the mode or the speaker.
 */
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
  select: (route: string): Promise<void> => AudioSession.selectAudioOutput(route),
  stop: (): Promise<void> => AudioSession.stopAudioSession(),
};
