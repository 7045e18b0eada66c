/** How a copy differs from its file. */
export interface FileChange {
  /** In bytes. */
  sliceLength: number;
  change: (slice: Uint8Array, index: number, isLast: boolean) => Promise<Uint8Array>;
}

/** A file that is read piece by piece. */
export interface OpenFile {
  /** In bytes. */
  size: number;
  read(start: number, length: number): Promise<Uint8Array>;
  close(): void;
}

/** Files that the app keeps for itself, named by the address that also shows them. */
export interface FileStore {
  /** False in browsers, which keep by themselves what they load. */
  canDownload: boolean;
  /** The address of a file below the app's documents: "Orvanta/branding/logo.png". */
  addressOf(path: string): string;
  /** Whether the file is there and holds anything. */
  isReadable(address: string): boolean;
  /**
   * Creates the folders that lead to the file, and replaces it. Rejects with the `status` of an answer that
   * isn't the file.
   */
  download(url: string, address: string): Promise<void>;
  /** Reads a file of the app, or one that the person has picked. */
  read(address: string): Promise<Uint8Array>;
  /** The same for one that may be too large for the memory. */
  open(address: string): Promise<OpenFile>;
  /** Reads UTF-8, which the phone decodes much faster than a script. */
  readText(address: string): Promise<string>;
  /** Creates missing folders, and replaces an existing file. Returns an address for showing it. */
  write(address: string, content: Uint8Array, type: string): Promise<string>;
  /** The same for good: browsers show it by `sourceOf`, also when the page is loaded again. */
  store(address: string, content: Uint8Array, type: string): Promise<void>;
  /**
   * Takes over a file that was picked or recorded, as the phone may delete it at any time. Returns
   * its new address.
   */
  keep(picked: string, address: string): Promise<string>;
  /**
   * Writes a changed copy with only one slice in memory at a time. Returns an address for showing it.
   * Browsers also copy what is on the network.
   */
  copyChanged(from: string, to: string, type: string, change: FileChange): Promise<string>;
  /** What shows a kept file now: a browser's addresses change when the page is loaded again. */
  sourceOf(address: string): string;
  /** Makes what was kept before the page was loaded readable again. */
  restore(): Promise<void>;
  /** The file is on the server now: a browser keeps it only as long as the page. */
  release(address: string): Promise<void>;
  /** Replaces what is at the target. */
  move(from: string, to: string): Promise<void>;
  /** Never fails: what can't be removed stays. */
  remove(address: string): void;
}
