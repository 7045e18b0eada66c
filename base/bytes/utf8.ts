const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

export const toUtf8 = (text: string): Uint8Array => encoder.encode(text);

/** Throws for bytes that aren't UTF-8. */
export const fromUtf8 = (bytes: Uint8Array): string => decoder.decode(bytes);
