import { router } from 'expo-router';

/** Closes all screens of the verification, so that going back doesn't lead into them again. */
export const returnToProfile = (): void =>
  router.dismissTo({ pathname: '/(tabs)/settings', params: { bcgReturn: 'profile' } });

/** There is no previous screen if a link opened the app here. */
export const leaveVerification = (): void =>
  router.canGoBack() ? router.back() : returnToProfile();
