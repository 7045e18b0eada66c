export interface FileToUpload {
  /** Where the device has it. */
  uri: string;
  /** What the receiver is told about it. */
  name: string;
  type: string;
}

interface UploadOptions {
  /** POST, unless set. */
  method?: string;
  headers: Record<string, string>;
  /** Gets the share that has gone out, from 0 to 1. */
  onProgress?: (share: number) => void;
  signal: AbortSignal;
}

export type UploadReply = Pick<Response, 'ok' | 'status' | 'text'>;

/** Sends a form with the fields and the file as "file", without loading the file into memory. */
export type UploadFile = (
  url: string,
  file: FileToUpload,
  options: UploadOptions & { fields?: Record<string, string> },
) => Promise<UploadReply>;

interface BytesReply extends UploadReply {
  headers: Pick<Headers, 'get'>;
}

/** Text goes out as UTF-8. */
export type UploadBytes = (
  url: string,
  body: Uint8Array | string | FormData,
  options: UploadOptions,
) => Promise<BytesReply>;
