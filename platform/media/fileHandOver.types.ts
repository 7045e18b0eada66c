export interface FileToHandOver {
  /** Where the phone has it. */
  address: string;
  name: string;
  /** "" if unknown. */
  mimeType: string;
}

/** Gives people a file outside the app. */
export interface FileHandOver {
  /** Shows it in another app. Rejects where none can. */
  open(file: FileToHandOver): Promise<void>;
  /** Copies it into a folder that the person chooses. False if they cancel. */
  save(file: FileToHandOver): Promise<boolean>;
}
