import { launchImageLibraryAsync } from 'expo-image-picker';

export interface PickedImage {
  /** Where the device has it. */
  uri: string;
  mime: string;
}

/** Lets the person choose one picture of theirs, uncropped; null when they think better of it. */
export async function pickImage(quality = 1): Promise<PickedImage | null> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'], quality });
  const [picture] = assets ?? [];
  return picture ? { uri: picture.uri, mime: picture.mimeType ?? 'image/jpeg' } : null;
}
