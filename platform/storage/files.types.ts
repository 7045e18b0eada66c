/** The app's own files, by their address. */
export interface FileStore {
  /** `path` is relative to the app's documents: "Orvanta/branding/logo.png". */
  addressOf(path: string): string;
  /** False if the file is missing or empty. */
  isReadable(address: string): boolean;
  /** Creates missing folders and replaces the file. */
  download(url: string, address: string): Promise<void>;
  /** Also reads files that the person has picked. */
  read(address: string): Promise<Uint8Array>;
  /** Creates missing folders and replaces the file. Returns its address. */
  write(address: string, content: Uint8Array, type: string): Promise<string>;
  /** Replaces what is at the target. */
  move(from: string, to: string): Promise<void>;
  /** Never fails. */
  remove(address: string): void;
}
