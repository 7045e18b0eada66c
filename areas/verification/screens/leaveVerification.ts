import { router } from 'expo-router';

/** Back to where the person came from; a link may have opened the app right here. */
export const leaveVerification = (): void =>
  router.canGoBack() ? router.back() : router.replace('/(tabs)/settings');
