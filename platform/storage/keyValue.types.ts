/** Text by key. Entries may be megabytes long. */
export interface KeyValueStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export interface ListableStore extends KeyValueStore {
  /** Gives an entry another key, in place of what was there. The phone doesn't have to read it. */
  move(from: string, to: string): Promise<void>;
  /** The keys that begin with a prefix, in no certain order. */
  keys(prefix: string): Promise<string[]>;
}
