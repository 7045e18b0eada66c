import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

/** A PNG file of a picture, for what can't read its own format. */
export async function pngOf(uri: string): Promise<string> {
  const picture = await ImageManipulator.manipulate(uri).renderAsync();
  return (await picture.saveAsync({ format: SaveFormat.PNG })).uri;
}
