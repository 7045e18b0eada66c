interface TextDownload {
  headers?: Record<string, string>;
  /** Called with the number of bytes that have come. */
  onProgress: (loaded: number) => void;
}

/** Rejects if nothing comes for a while, or if the server refuses. */
export type DownloadText = (url: string, download: TextDownload) => Promise<string>;
