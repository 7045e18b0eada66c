import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

interface ReducedPicture {
  /** A small copy as a `data:` address. */
  address: string;
  /** Of the picture itself. */
  width: number;
  height: number;
}

async function shrink(address: string, maxSide: number) {
  const picture = await ImageManipulator.manipulate(address).renderAsync();
  const { width, height } = picture;
  const scale = maxSide / Math.max(width, height);
  if (scale >= 1) return { small: picture, width, height };
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
  const small = await ImageManipulator.manipulate(picture).resize(size).renderAsync();
  return { small, width, height };
}

/** A copy of a picture that is no wider or higher than this, in pixels. Not every server reads WebP. */
export async function reducePicture(
  address: string,
  maxSide: number,
  type: 'webp' | 'jpeg' = 'webp',
): Promise<ReducedPicture> {
  const { small, width, height } = await shrink(address, maxSide);
  const format = type === 'webp' ? SaveFormat.WEBP : SaveFormat.JPEG;
  const saved = await small.saveAsync({ base64: true, compress: 0.6, format });
  return { address: `data:image/${type};base64,${saved.base64}`, width, height };
}

/** Others become JPEG, which is the smallest. It knows no transparency. */
const keptFormats = new Map([
  ['image/png', SaveFormat.PNG],
  ['image/webp', SaveFormat.WEBP],
]);

export interface CopyOptions {
  /** In pixels. */
  maxSide: number;
  /** From 0 to 1. */
  quality: number;
  isJpeg?: boolean;
}

/**
 * A file with nothing but the picture, upright and in the colours of screens. Photographs also hold where and
 * when they were taken, and with which phone.
 */
export async function copyPicture(
  { uri, mime }: { uri: string; mime: string },
  { maxSide, quality, isJpeg = false }: CopyOptions,
): Promise<{ uri: string; mime: string }> {
  const format = (!isJpeg && keptFormats.get(mime)) || SaveFormat.JPEG;
  const { small } = await shrink(uri, maxSide);
  const saved = await small.saveAsync({ compress: quality, format });
  return { uri: saved.uri, mime: `image/${format}` };
}
