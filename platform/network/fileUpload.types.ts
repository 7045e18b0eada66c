export interface FileToUpload {
  /** Where the device has it. */
  uri: string;
  /** What the receiver is told about it. */
  name: string;
  type: string;
}

/**
 * Posts a form with the file as its only part, "file", without loading it into memory. Reports the
 * share that has gone out.
 */
export type UploadFile = (
  url: string,
  headers: Record<string, string>,
  file: FileToUpload,
  onProgress?: (share: number) => void,
) => Promise<Pick<Response, 'ok' | 'status' | 'text'>>;
