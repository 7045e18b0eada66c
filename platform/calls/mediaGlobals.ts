import { registerGlobals } from '@livekit/react-native';

/** The media client expects what a browser has, and finds it once this has run. */
export const registerMediaGlobals = (): void => registerGlobals();
