import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';

/** The picture that Android shows until the app has something better. */
export const launchScreen = {
  keep: () => void preventAutoHideAsync().catch(() => {}),
  dismiss: () => void hideAsync().catch(() => {}),
};
