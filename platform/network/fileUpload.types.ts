export interface FileToUpload {
  /** A local address. */
  uri: string;
  /** The file's name for the server. */
  name: string;
  type: string;
}

/** Posts the file in the form field "file", without loading it into memory. */
export type UploadFile = (
  url: string,
  headers: Record<string, string>,
  file: FileToUpload,
) => Promise<Pick<Response, 'ok' | 'status' | 'text'>>;
