import { launchImageLibraryAsync } from 'expo-image-picker';

export interface PickedPicture {
  uri: string;
  mimeType?: string;
  width: number;
  height: number;
}

/**
 * Lets the person choose one picture; null when they choose none. The phone hands over this one
 * alone, so it asks for no permission.
 */
export async function pickPicture(): Promise<PickedPicture | null> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'], quality: 0.8 });
  return assets?.[0] ?? null;
}
