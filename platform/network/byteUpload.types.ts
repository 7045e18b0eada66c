export interface ByteUpload {
  headers: Record<string, string>;
  /** Text goes out as UTF-8. */
  bytes: Uint8Array | string;
  /** Runs whenever more bytes were sent. */
  onProgress: () => void;
  signal: AbortSignal;
}

/** Uploads the bytes with PUT. Rejects without a connection, or if cancelled. */
export type PutBytes = (
  url: string,
  upload: ByteUpload,
) => Promise<Pick<Response, 'ok' | 'status' | 'text'>>;
