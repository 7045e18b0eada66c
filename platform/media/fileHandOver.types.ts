export interface FileToHandOver {
  /** Where the phone has it. */
  address: string;
  name: string;
  /** "" if unknown. */
  mimeType: string;
}

/** What goes with a file, where the other app takes it. */
export interface SharedWords {
  subject: string;
  message: string;
  /** There is nothing to share with: the words are in the clipboard, and the file is saved. */
  onCopied?: () => void;
}

/** Gives people a file outside the app. */
export interface FileHandOver {
  /** Shows it in another app. Rejects where none can. */
  open(file: FileToHandOver): Promise<void>;
  /** Copies it into a folder that the person chooses. False if they cancel. */
  save(file: FileToHandOver): Promise<boolean>;
  /** Offers it to other apps under a title. False if the person cancels. */
  share(file: FileToHandOver, title: string, words?: SharedWords): Promise<boolean>;
  /** Deletes the copies from which other apps have read what was shared. */
  forgetShared(): void;
}
