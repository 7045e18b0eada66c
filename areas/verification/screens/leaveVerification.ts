import { router } from 'expo-router';

/** There is no previous screen if a link opened the app here. */
export const leaveVerification = (): void =>
  router.canGoBack() ? router.back() : router.replace('/(tabs)/settings');
