import { openBrowserAsync } from 'expo-web-browser';

/** Shows a web page outside the app's own screens. */
export async function openBrowser(address: string): Promise<void> {
  await openBrowserAsync(address);
}
