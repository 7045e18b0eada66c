import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

interface ReducedPicture {
  /** A small copy as a `data:` address. */
  address: string;
  /** Of the picture itself. */
  width: number;
  height: number;
}

/** A copy of a picture that is no wider or higher than this, in pixels. Not every server reads WebP. */
export async function reducePicture(
  address: string,
  maxSide: number,
  type: 'webp' | 'jpeg' = 'webp',
): Promise<ReducedPicture> {
  const picture = await ImageManipulator.manipulate(address).renderAsync();
  const { width, height } = picture;
  const scale = maxSide / Math.max(width, height);
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
  const small =
    scale < 1 ? await ImageManipulator.manipulate(picture).resize(size).renderAsync() : picture;
  const format = type === 'webp' ? SaveFormat.WEBP : SaveFormat.JPEG;
  const saved = await small.saveAsync({ base64: true, compress: 0.6, format });
  return { address: `data:image/${type};base64,${saved.base64}`, width, height };
}
