export interface ByteUpload {
  headers: Record<string, string>;
  bytes: Uint8Array;
  /** Runs whenever more bytes were sent. */
  onProgress: () => void;
  signal: AbortSignal;
}

/** Uploads the bytes with PUT. Rejects without a connection, or if cancelled. */
export type PutBytes = (
  url: string,
  upload: ByteUpload,
) => Promise<Pick<Response, 'ok' | 'status' | 'text'>>;
