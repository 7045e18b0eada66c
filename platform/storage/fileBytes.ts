/*
 * Reads a whole file of the phone into memory.
 */
import { File } from 'expo-file-system';

export const readFileBytes = (uri: string): Promise<Uint8Array> => new File(uri).bytes();
