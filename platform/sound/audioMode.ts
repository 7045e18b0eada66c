import { type AudioMode, setAudioModeAsync } from 'expo-audio';

let callMode: Partial<AudioMode> | null = null;

/** What a call needs. Until it has ended, no other sound changes it. */
export async function setCallMode(mode: Partial<AudioMode> | null): Promise<void> {
  callMode = mode;
  await setAudioModeAsync(mode ?? { allowsRecording: false, shouldRouteThroughEarpiece: false });
}

/** Android switches the loudspeaker on for every mode that doesn't name the earpiece. */
export const setSoundMode = (mode: Partial<AudioMode>): Promise<void> =>
  setAudioModeAsync({ ...mode, ...callMode });
