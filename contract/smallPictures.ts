import { regex } from 'decoders';

const ending = '.small';

/** Lists load a small copy of a picture, which lies beside it under this name. Older pictures have none. */
export const smallCopyOf = (file: string): string => file + ending;

export const isSmallCopy = (file: string): boolean => file.endsWith(ending);

/** In pixels: enough for half a phone's width. */
export const smallSide = 480;

/** Its bytes in base64, where it is sent together with its picture. */
export const smallCopy = regex(/^[A-Za-z\d+/]{1,200000}={0,2}$/, 'Must be a small picture');
