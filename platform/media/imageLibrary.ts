import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
} from 'expo-image-picker';

export interface PickedImage {
  /** Where the device has it. */
  uri: string;
  mime: string;
}

/** Lets the person choose a picture, without cropping. Null if they cancel. */
export async function pickImage(quality = 1): Promise<PickedImage | null> {
  return firstOf(await launchImageLibraryAsync({ mediaTypes: ['images'], quality }));
}

/** The same for a square portrait, from the camera or the library. */
export async function pickPortrait(source: 'camera' | 'library'): Promise<PickedImage | null> {
  const launch = source === 'camera' ? launchCameraAsync : launchImageLibraryAsync;
  const square = { allowsEditing: true, aspect: [1, 1] as [number, number] };
  return firstOf(await launch({ mediaTypes: ['images'], quality: 0.82, ...square }));
}

function firstOf({ assets }: ImagePickerResult): PickedImage | null {
  const [picture] = assets ?? [];
  return picture ? { uri: picture.uri, mime: picture.mimeType ?? 'image/jpeg' } : null;
}
