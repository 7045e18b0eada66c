import { File } from 'expo-file-system';

/** The whole file at an address of the device. */
export const readFileBytes = (uri: string): Promise<Uint8Array> => new File(uri).bytes();
