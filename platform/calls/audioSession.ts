import { AndroidAudioTypePresets, AudioSession } from '@livekit/react-native';
import { setAudioModeAsync } from 'expo-audio';

/** The phone's sound while two people talk: the earpiece, no other sounds, echoes taken out. */
export const audioSession = {
  /** Whether people can choose between earpiece, loudspeaker and headset. */
  hasRoutes: true,
  async start(): Promise<void> {
    const audioTypeOptions = AndroidAudioTypePresets.communication;
    await AudioSession.configureAudio({ android: { audioTypeOptions } });
    await AudioSession.startAudioSession();
  },
  async select(route: string): Promise<void> {
    await setAudioModeAsync({
      allowsRecording: true,
      playsInSilentMode: true,
      interruptionMode: 'mixWithOthers',
      shouldRouteThroughEarpiece: route !== 'speaker',
    });
    await AudioSession.selectAudioOutput(route);
  },
  async stop(): Promise<void> {
    await AudioSession.stopAudioSession();
    await setAudioModeAsync({ allowsRecording: false, shouldRouteThroughEarpiece: false });
  },
};
