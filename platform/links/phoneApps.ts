import { Linking, Share } from 'react-native';

/** Opens the phone's dialer with a number typed in. */
export async function openDialer(number: string): Promise<void> {
  await Linking.openURL(`tel:${number}`);
}

/** Opens the phone's messages with a text that is ready to be sent. */
export async function openMessages(number: string, text: string): Promise<void> {
  await Linking.openURL(`sms:${number}?body=${encodeURIComponent(text)}`);
}

/** Shows a place in the phone's maps. The address is a link to it. */
export async function openMaps(address: string): Promise<void> {
  await Linking.openURL(address);
}

/** Opens the phone's app for an address such as "mailto:ada@orvanta.example". */
export async function openPhoneApp(address: string): Promise<void> {
  await Linking.openURL(address);
}

/** Offers a text to the other apps of the phone. Rejects where none can take it. */
export async function shareText(text: string): Promise<void> {
  await Share.share({ message: text });
}
