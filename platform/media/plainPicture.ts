import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

interface Picture {
  uri: string;
  /** "image/jpeg" or "image/png". */
  type: string;
}

/**
 * A copy that looks alike wherever it is drawn: upright, and in the colours of screens. Photographs
 * may lie on their side or be made for printing, and not everything reads WebP.
 */
export async function plainPicture(uri: string, type: string): Promise<Picture> {
  const isPhotograph = type === 'image/jpeg';
  const picture = await ImageManipulator.manipulate(uri).renderAsync();
  const saved = await picture.saveAsync({
    compress: 0.92,
    format: isPhotograph ? SaveFormat.JPEG : SaveFormat.PNG,
  });
  return { uri: saved.uri, type: isPhotograph ? type : 'image/png' };
}
