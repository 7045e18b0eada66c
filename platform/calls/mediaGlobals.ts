import { registerGlobals } from '@livekit/react-native';

/** Provides the browser functions that the media client expects. */
export const registerMediaGlobals = (): void => registerGlobals();
