/** As many arguments as the phone's engine takes in one call. */
const maxArguments = 4096;

export function toBase64(bytes: Uint8Array): string {
  let characters = '';
  for (let start = 0; start < bytes.length; start += maxArguments) {
    characters += String.fromCharCode(...bytes.subarray(start, start + maxArguments));
  }
  return btoa(characters);
}

/** Throws for a text that isn't Base64. */
export function fromBase64(text: string): Uint8Array {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  for (let index = 0; index < bytes.length; index++) bytes[index] = characters.charCodeAt(index);
  return bytes;
}
