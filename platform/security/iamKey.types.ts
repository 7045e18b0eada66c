/**
 * Keys that sign but never leave the device (ECDSA, P-256, SHA-256), by a name of the caller's.
 * Results are Base64: the public key as SPKI, the signature as the two numbers r and s.
 */
export interface IamKey {
  /** Creates the key when there is none of this name. */
  getOrCreatePublicKey(name: string): Promise<string>;
  sign(name: string, text: string): Promise<string>;
}
