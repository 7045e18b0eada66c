import { getDocumentAsync } from 'expo-document-picker';

export interface PickedDocument {
  /** A temporary copy. Delete it after use. */
  uri: string;
  /** "" if unknown. */
  mimeType: string;
}

/** Lets the person choose a file of these types. Null if they cancel. */
export async function pickDocument(types: readonly string[]): Promise<PickedDocument | null> {
  const { assets } = await getDocumentAsync({ type: [...types], copyToCacheDirectory: true });
  const [file] = assets ?? [];
  return file ? { uri: file.uri, mimeType: file.mimeType ?? '' } : null;
}
