import {
  CameraType,
  type ImagePickerAsset,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  requestMediaLibraryPermissionsAsync,
} from 'expo-image-picker';
import { Platform } from 'react-native';

export interface PickedImage {
  /** Where the device has it. */
  uri: string;
  mime: string;
}

/** A picture or a video with what the device knows of it. */
export interface PickedMedia extends PickedImage {
  /** "" if unknown. */
  name: string;
  /** In bytes. */
  size?: number;
  /** In milliseconds. */
  duration?: number;
}

/** Lets the person choose several pictures or videos, up to this many. */
export async function pickSeveral(
  type: 'images' | 'videos',
  selectionLimit: number,
  quality?: number,
): Promise<PickedMedia[]> {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: [type],
    allowsMultipleSelection: true,
    selectionLimit,
    quality,
  });
  const usualType = type === 'images' ? 'image/jpeg' : 'video/mp4';
  // Some phones let people choose more.
  return (assets ?? []).slice(0, selectionLimit).map((asset) => mediaOf(asset, usualType));
}

/** Lets the person choose a picture, without cropping. Null if they cancel. */
export const pickImage = (quality = 1): Promise<PickedMedia | null> =>
  firstOf(launchImageLibraryAsync({ mediaTypes: ['images'], quality }), 'image/jpeg');

/** The same for a video, of this many seconds at most if they are named. */
export const pickVideo = (quality: number, maxSeconds?: number): Promise<PickedMedia | null> =>
  firstOf(
    launchImageLibraryAsync({ mediaTypes: ['videos'], quality, videoMaxDuration: maxSeconds }),
    'video/mp4',
  );

/** The same for a square portrait, from the camera or the library. By default it shows the person. */
export async function pickPortrait(
  source: 'camera' | 'library',
  isOfOther = false,
): Promise<PickedMedia | null> {
  const launch = source === 'camera' ? launchCameraAsync : launchImageLibraryAsync;
  const square = { allowsEditing: true, aspect: [1, 1] as [number, number] };
  return firstOf(
    launch({
      mediaTypes: ['images'],
      quality: 0.82,
      cameraType: isOfOther ? CameraType.back : CameraType.front,
      ...square,
    }),
    'image/jpeg',
  );
}

/** Asks the person if necessary. */
export const requestPhotoPermission = async (): Promise<boolean> =>
  (await requestCameraPermissionsAsync()).granted;

/** The same for the pictures on the phone. */
export const requestLibraryPermission = async (): Promise<boolean> =>
  (await requestMediaLibraryPermissionsAsync()).granted;

/** Opens the phone's camera for one picture. Null if they cancel. */
export const takePhoto = (quality: number): Promise<PickedMedia | null> =>
  firstOf(launchCameraAsync({ mediaTypes: ['images'], quality }), 'image/jpeg');

/** The same for a film in full quality, or also for a picture. */
export const takeFilm = (maxSeconds: number, orPhoto = false): Promise<PickedMedia | null> =>
  firstOf(
    launchCameraAsync({
      mediaTypes: orPhoto ? ['images', 'videos'] : ['videos'],
      quality: 1,
      videoMaxDuration: maxSeconds,
    }),
    'video/mp4',
  );

/** Lets the person choose a picture or a video, of this many seconds at most. Null if they cancel. */
export const pickMedia = (maxSeconds: number): Promise<PickedMedia | null> =>
  firstOf(
    launchImageLibraryAsync({
      mediaTypes: ['images', 'videos'],
      quality: 1,
      videoMaxDuration: maxSeconds,
    }),
    'image/jpeg',
  );

async function firstOf(
  picking: Promise<ImagePickerResult>,
  usualType: string,
): Promise<PickedMedia | null> {
  const { assets } = await picking;
  const [picked] = assets ?? [];
  return picked ? mediaOf(picked, usualType) : null;
}

function mediaOf(picked: ImagePickerAsset, usualType: string): PickedMedia {
  const { uri, mimeType, fileName, fileSize } = picked;
  return {
    uri,
    mime: mimeType ?? usualType,
    name: fileName ?? '',
    size: fileSize,
    duration: durationOf(picked),
  };
}

/** Browsers give seconds. */
const durationOf = ({ duration }: ImagePickerAsset): number | undefined =>
  duration ? Math.round(duration * (Platform.OS === 'web' ? 1000 : 1)) : undefined;
