import { getDocumentAsync } from 'expo-document-picker';

export interface PickedDocument {
  /** A copy of the app's own: whoever has used it removes it. */
  uri: string;
  /** "" where the device can't tell. */
  mimeType: string;
}

/** Lets the person choose one file of these types; null when they think better of it. */
export async function pickDocument(types: readonly string[]): Promise<PickedDocument | null> {
  const { assets } = await getDocumentAsync({ type: [...types], copyToCacheDirectory: true });
  const [file] = assets ?? [];
  return file ? { uri: file.uri, mimeType: file.mimeType ?? '' } : null;
}
