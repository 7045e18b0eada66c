export interface ByteUpload {
  headers: Record<string, string>;
  bytes: Uint8Array;
  /** Called whenever some bytes were sent. */
  onProgress: () => void;
  signal: AbortSignal;
}

/** Uploads bytes with PUT. Rejects without a connection, and when cancelled. */
export type PutBytes = (
  url: string,
  upload: ByteUpload,
) => Promise<Pick<Response, 'ok' | 'status' | 'text'>>;
