import { secrets } from '@/platform/security/secrets';
import { files } from '@/platform/storage/files';
import { keyValue } from '@/platform/storage/keyValue';
import type { KeyValueStore } from '@/platform/storage/keyValue.types';
import { keyedQueue } from '../async';

/**
 * Whose data it is, which decides when it is removed:
 * - account: one person's. It stays when they sign out, for when they come back.
 * - session: the signed-in person's, and the next one must not find it. Removed at sign-out.
 * - phone: the same for everyone who uses the phone.
 * - look: how the app looks on this phone. Removed by a reset.
 */
type StoredFor = 'account' | 'session' | 'phone' | 'look';

/** The parts of a backup that people can choose. */
export type BackupCategory = 'contacts' | 'appPreferences' | 'callHistory' | 'localMessages';

/** What sign-out, reset and backup need to know of a key. */
export interface ListedKey {
  name: string;
  storedFor: StoredFor;
  backup?: BackupCategory;
  /** Removes all entries of the key. */
  clear?: () => Promise<void>;
}

/** Writes of an entry run one after another, and a read waits for those that were begun before it. */
export interface StoredEntry<Value> {
  /** Null if there is no entry, or an unreadable one. */
  get(): Promise<Value | null>;
  set(value: Value): Promise<void>;
  remove(): Promise<void>;
  /** Replaces the stored value by the function's result, and returns that. */
  change<Changed extends Value>(change: (value: Value | null) => Changed): Promise<Changed>;
}

/** A name that ends with a colon or a dot is for many entries: `draftKey.of(person, chat)` is one. */
export interface StoredKey<Value> extends ListedKey, StoredEntry<Value> {
  of(...ids: string[]): StoredEntry<Value>;
}

interface ListableKey<Value> extends StoredKey<Value> {
  /**
   * The last part of the entries' names: `draftKey.idsAfter(person)` are the chats with a draft.
   */
  idsAfter(...ids: string[]): Promise<string[]>;
  /** Makes room for a new entry where the phone can't read the old one, which stays under another name. */
  setAside(...ids: string[]): Promise<void>;
}

interface Form<Value> {
  read: (text: string) => Value;
  write: (value: Value) => string;
}

const text: Form<string> = { read: (stored) => stored, write: (value) => value };

/** Unreadable text moves to this name: the app continues without it, and nothing is lost. */
const unreadable = (name: string) => `unreadable:${name}`;

const enqueue = keyedQueue();

function entryOf<Value>(
  store: KeyValueStore,
  name: string,
  { read, write }: Form<Value>,
): StoredEntry<Value> {
  async function readOrSetAside(): Promise<Value | null> {
    const stored = await store.get(name);
    if (!stored) return null;
    try {
      return read(stored);
    } catch {
      console.warn('[Storage] unreadable entry set aside', name);
      await store.set(unreadable(name), stored);
      await store.remove(name);
      return null;
    }
  }
  return {
    async get() {
      await enqueue(name, async () => {});
      // Outside the queue: a read that never ends must not block later ones.
      const stored = await store.get(name);
      try {
        return stored ? read(stored) : null;
      } catch {
        return enqueue(name, readOrSetAside);
      }
    },
    async set(value) {
      const written = write(value);
      await enqueue(name, () => store.set(name, written));
    },
    remove: () => enqueue(name, () => store.remove(name)),
    change: (change) =>
      enqueue(name, async () => {
        const changed = change(await readOrSetAside());
        await store.set(name, write(changed));
        return changed;
      }),
  };
}

function keyOf<Value>(form: Form<Value>, listed: ListedKey): ListableKey<Value> {
  const { name } = listed;
  return {
    ...listed,
    ...entryOf(keyValue, name, form),
    of: (...ids) => entryOf(keyValue, name + ids.join(':'), form),
    async idsAfter(...ids) {
      const start = name + ids.map((id) => `${id}:`).join('');
      return (await keyValue.keys(start)).map((found) => found.slice(start.length));
    },
    setAside(...ids) {
      const entry = name + ids.join(':');
      return enqueue(entry, () => keyValue.move(entry, unreadable(entry)));
    },
    async clear() {
      const starts = [name, unreadable(name)];
      const names = name.endsWith(':') ? await Promise.all(starts.map(keyValue.keys)) : starts;
      await Promise.all(names.flat().map((found) => entryOf(keyValue, found, form).remove()));
    },
  };
}

export const storedText = (name: string, storedFor: StoredFor, backup?: BackupCategory) =>
  keyOf(text, { name, storedFor, backup });

/** The type describes what this version writes. Older versions may have left something else. */
export const storedJson = <Value>(name: string, storedFor: StoredFor, backup?: BackupCategory) =>
  keyOf<Value>({ read: JSON.parse, write: JSON.stringify }, { name, storedFor, backup });

/** Text that the phone encrypts. Its names can't contain colons. */
export function storedSecret(name: string, storedFor: StoredFor): StoredKey<string> {
  const safe = (id: string) => id.replace(/[^\w.-]/g, '_');
  const entry = entryOf(secrets, name, text);
  return {
    name,
    storedFor,
    ...entry,
    of: (...ids) => entryOf(secrets, name + ids.map(safe).join('.'), text),
    clear: entry.remove,
  };
}

/** A folder for files that the app keeps for itself. */
export const storedFolder = (name: string, storedFor: 'account' | 'phone') => ({
  name,
  storedFor,
  addressOf: (file: string) => files.addressOf(`${name}/${file}`),
});
