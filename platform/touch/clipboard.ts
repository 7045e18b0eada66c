import { getStringAsync, setStringAsync } from 'expo-clipboard';

export async function copyText(text: string): Promise<void> {
  await setStringAsync(text);
}

/** "" if there is no text. */
export const readCopiedText = (): Promise<string> => getStringAsync();
