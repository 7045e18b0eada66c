export interface ByteUpload {
  headers: Record<string, string>;
  bytes: Uint8Array;
  /** Runs whenever some of the bytes have left the phone. */
  onProgress: () => void;
  signal: AbortSignal;
}

/** Puts the bytes to an address. Rejects when there is no connection, or when it is cancelled. */
export type PutBytes = (
  url: string,
  upload: ByteUpload,
) => Promise<Pick<Response, 'ok' | 'status' | 'text'>>;
