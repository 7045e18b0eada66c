import { Linking } from 'react-native';

/** Opens what the phone lets people decide about this app, such as its notifications. */
export const openAppSettings = (): Promise<void> => Linking.openSettings();
