import { launchScreen } from './platform/launchScreen';

// The launch picture stays until the first gate or screen has been drawn.
launchScreen.keep();

require('expo-router/entry');
