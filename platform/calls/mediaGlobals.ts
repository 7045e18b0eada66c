import { registerGlobals } from '@livekit/react-native';
import { TurboModuleRegistry } from 'react-native';

/** The media client expects what a browser has, and finds it once this has run. */
export function registerMediaGlobals(): void {
  // Modules hear of people's answers in the order in which they were loaded. This one has to prepare the
  // call's service before the media client captures the screen.
  TurboModuleRegistry.get('OrvantaPiP');
  registerGlobals();
}
