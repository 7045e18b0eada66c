import { File } from 'expo-file-system';

/** The MD5 of a file in hexadecimal, however large it is. "" if the phone can't read it. */
export const md5OfFile = async (address: string): Promise<string> =>
  new File(address).info({ md5: true }).md5 ?? '';
