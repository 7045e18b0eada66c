import { getDocumentAsync } from 'expo-document-picker';

interface PickedDocument {
  /** A temporary copy. Delete it after use. */
  uri: string;
  name: string;
  /** "" if unknown. */
  mimeType: string;
  /** In bytes, if known. */
  size?: number;
}

/** Lets the person choose a file of these types. Null if they cancel. */
export async function pickDocument(types: readonly string[]): Promise<PickedDocument | null> {
  const { assets } = await getDocumentAsync({ type: [...types], copyToCacheDirectory: true });
  const [file] = assets ?? [];
  if (!file) return null;
  const { uri, name, mimeType = '', size } = file;
  return { uri, name, mimeType, size };
}
