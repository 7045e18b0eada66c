/*
 * Imports the raw key once and returns a pair of functions that seal and open with it through
 * expo-crypto.
 */
import { AESEncryptionKey, AESSealedData, aesDecryptAsync, aesEncryptAsync } from 'expo-crypto';

import type { OpenAes } from './aes.types';

export const openAes: OpenAes = async (bytes) => {
  const key = await AESEncryptionKey.import(bytes);
  return {
    async seal(content, nonce) {
      const sealed = await aesEncryptAsync(content, key, { nonce: { bytes: nonce } });
      // The tag stays attached to the ciphertext, because open hands both over as one array.
      return new Uint8Array(await sealed.ciphertext({ includeTag: true, encoding: 'bytes' }));
    },
    open: (sealed, nonce) => aesDecryptAsync(AESSealedData.fromParts(nonce, sealed), key),
  };
};
