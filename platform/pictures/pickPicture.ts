import { launchImageLibraryAsync } from 'expo-image-picker';

export interface PickedPicture {
  uri: string;
  mimeType?: string;
  width: number;
  height: number;
}

/**
 * Lets the person choose a picture. Null if they cancel. Needs no permission, as the phone hands
 * over only this one.
 */
export async function pickPicture(): Promise<PickedPicture | null> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'], quality: 0.8 });
  return assets?.[0] ?? null;
}
