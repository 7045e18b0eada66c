import { Linking } from 'react-native';

/** Opens the phone's dialer with this number. */
export async function openDialer(number: string): Promise<void> {
  await Linking.openURL(`tel:${number}`);
}

/** Opens the phone's messaging app with this number and text. */
export async function openMessages(number: string, text: string): Promise<void> {
  await Linking.openURL(`sms:${number}?body=${encodeURIComponent(text)}`);
}
