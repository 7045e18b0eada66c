import { storedFolder, storedText } from '@/base/storage/storedKey';

/** One for each person and conversation. */
export const draftKey = storedText('orvanta:chat:rich-draft:v1:', 'account');

/** Decrypted pictures, and encrypted ones on their way to the server. */
export const pictureFolder = storedFolder('Orvanta/rich-media', 'account');
