/** Files that the app keeps for itself, named by the address that also shows them. */
export interface FileStore {
  /** False in browsers, which keep by themselves what they load. */
  canDownload: boolean;
  /** The address of a file below the app's documents: "Orvanta/branding/logo.png". */
  addressOf(path: string): string;
  /** Whether the file is there and holds anything. */
  isReadable(address: string): boolean;
  /** Creates the folders that lead to the file, and replaces it. */
  download(url: string, address: string): Promise<void>;
  /** Reads a file of the app, or one that the person has picked. */
  read(address: string): Promise<Uint8Array>;
  /** The same for UTF-8, which the phone decodes much faster than a script. */
  readText(address: string): Promise<string>;
  /** Creates missing folders, and replaces an existing file. Returns an address for showing it. */
  write(address: string, content: Uint8Array, type: string): Promise<string>;
  /**
   * Takes over a file that was picked or recorded, as the phone may delete it at any time. Returns
   * its new address.
   */
  keep(picked: string, address: string): Promise<string>;
  /** Replaces what is at the target. */
  move(from: string, to: string): Promise<void>;
  /** Never fails: what can't be removed stays. */
  remove(address: string): void;
}
