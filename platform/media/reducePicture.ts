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

/** In pixels: enough to look at it on a whole screen. */
const portraitSide = 640;

/** A small JPEG file of a person's or a group's picture, which lists load by the dozen. */
export async function reducePortrait(address: string): Promise<string> {
  const { small } = await shrink(address, portraitSide);
  return (await small.saveAsync({ compress: 0.8, format: SaveFormat.JPEG })).uri;
}
