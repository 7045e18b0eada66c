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

import { files } from '../storage/files';
import { withPhotoInWork } from './photosInWork';
import { type CopyOptions, copyPicture } from './reducePicture';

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

/** In pixels: enough for a phone's whole screen. */
const photoSide = 1600;
/** Small print has to stay readable. */
export const documentSide = 2560;
/** Lists load faces and logos by the dozen. */
const portraitSide = 640;

/** Lets the person choose several pictures, up to this many. */
export async function pickImages(selectionLimit: number, quality: number): Promise<PickedMedia[]> {
  const picked: PickedMedia[] = [];
  // One after another, as each takes much memory.
  for (const photo of await severalOf('images', selectionLimit)) {
    picked.push(await replaceByLighter(photo, { maxSide: photoSide, quality }));
  }
  return picked;
}

/** The same for videos. */
export const pickVideos = (selectionLimit: number): Promise<PickedMedia[]> =>
  severalOf('videos', selectionLimit);

async function severalOf(
  type: 'images' | 'videos',
  selectionLimit: number,
): Promise<PickedMedia[]> {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: [type],
    allowsMultipleSelection: true,
    selectionLimit,
  });
  const usualType = type === 'images' ? 'image/jpeg' : 'video/mp4';
  // Some phones let people choose more.
  return (assets ?? []).slice(0, selectionLimit).map((asset) => mediaOf(asset, usualType));
}

/** Lets the person choose a picture, without cropping. Null if they cancel. */
export const pickImage = (quality = 1, maxSide = photoSide): Promise<PickedMedia | null> =>
  lightPhotoOf(launchImageLibraryAsync({ mediaTypes: ['images'] }), { maxSide, quality });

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
  return lightPhotoOf(
    launch({
      mediaTypes: ['images'],
      cameraType: isOfOther ? CameraType.back : CameraType.front,
      ...square,
    }),
    { maxSide: portraitSide, quality: 0.82, isJpeg: !isOfOther },
  );
}

/** Asks the person if necessary. */
export const requestPhotoPermission = async (): Promise<boolean> =>
  (await requestCameraPermissionsAsync()).granted;

/** The same for the pictures on the phone. */
export const requestLibraryPermission = async (): Promise<boolean> =>
  (await requestMediaLibraryPermissionsAsync()).granted;

/** Opens the phone's camera for one picture. Null if they cancel. */
export const takePhoto = (quality: number, maxSide = photoSide): Promise<PickedMedia | null> =>
  lightPhotoOf(launchCameraAsync({ mediaTypes: ['images'] }), { maxSide, quality });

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

async function lightPhotoOf(
  picking: Promise<ImagePickerResult>,
  options: CopyOptions,
): Promise<PickedMedia | null> {
  const photo = await firstOf(picking, 'image/jpeg');
  return photo && replaceByLighter(photo, options);
}

/** The phone has made a copy of what was picked. */
async function replaceByLighter(photo: PickedMedia, options: CopyOptions): Promise<PickedMedia> {
  const lighter = await lighten(photo, options);
  if (lighter !== photo) files.remove(photo.uri);
  return lighter;
}

/** What goes out doesn't say where it was taken, and is no larger than it has to be. */
export async function lighten(
  photo: PickedMedia,
  options: CopyOptions = { maxSide: photoSide, quality: 0.8 },
): Promise<PickedMedia> {
  // These move, and only the picture is in them.
  if (photo.mime === 'image/gif') return photo;
  const { uri, mime } = await withPhotoInWork(() => copyPicture(photo, options)).catch((error) => {
    console.warn('[Photos] a picture could not be read', error);
    throw new Error('This picture can’t be opened. Please choose another one.');
  });
  const name = mime === photo.mime ? photo.name : photo.name.replace(/\.\w+$/, '.jpg');
  return { uri, mime, name, size: (await files.read(uri)).length };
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
