import { secrets } from '@/platform/security/secrets';
import { files } from '@/platform/storage/files';
import { keyValue } from '@/platform/storage/keyValue';
import type { KeyValueStore } from '@/platform/storage/keyValue.types';
import { keyedQueue } from '../async';

/**
 * Whose it is, which says when it goes:
 * - account: one person's. It stays when they sign out, and is there again when they come back.
 * - session: also a person's, but the next one must not find it. It goes when they sign out.
 * - phone: the phone's, whoever uses it.
 * - look: how the app looks on this phone. It goes when the app is reset.
 */
type StoredFor = 'account' | 'session' | 'phone' | 'look';

/** What a person may choose to have in a backup. */
type BackupCategory = 'contacts' | 'appPreferences' | 'callHistory' | 'localMessages';

/** What the list of everything that the phone stores knows of each name. */
export interface ListedKey {
  name: string;
  storedFor: StoredFor;
  backup?: BackupCategory;
  /** Removes what is stored under the name, and under those that it begins. */
  clear?: () => Promise<void>;
}

/** Writes of an entry follow each other, and whoever reads it sees those that were begun before. */
export interface StoredEntry<Value> {
  /** Null where nothing is stored, or nothing that can be read. */
  get(): Promise<Value | null>;
  set(value: Value): Promise<void>;
  remove(): Promise<void>;
  /** Stores what the function makes of the value of that moment, and returns it. */
  change<Changed extends Value>(change: (value: Value | null) => Changed): Promise<Changed>;
}

/** A name that ends with a colon or a dot begins those of many entries: `drafts.of(person, chat)`. */
export interface StoredKey<Value> extends ListedKey, StoredEntry<Value> {
  of(...ids: string[]): StoredEntry<Value>;
}

interface ListableKey<Value> extends StoredKey<Value> {
  /** How the names of entries go on after these ids. */
  idsAfter(...ids: string[]): Promise<string[]>;
}

interface Form<Value> {
  read: (text: string) => Value;
  write: (value: Value) => string;
}

const text: Form<string> = { read: (stored) => stored, write: (value) => value };

/** What can't be read moves to another name: the app goes on without it, and nothing is lost. */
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
      // This stays out of the queue: where the phone doesn't answer, others may still try.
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
    async clear() {
      const starts = [name, unreadable(name)];
      const names = name.endsWith(':') ? await Promise.all(starts.map(keyValue.keys)) : starts;
      await Promise.all(names.flat().map((found) => entryOf(keyValue, found, form).remove()));
    },
  };
}

export const storedText = (name: string, storedFor: StoredFor, backup?: BackupCategory) =>
  keyOf(text, { name, storedFor, backup });

/** The type is that of what this version writes: an older one may have left something else. */
export const storedJson = <Value>(name: string, storedFor: StoredFor, backup?: BackupCategory) =>
  keyOf<Value>({ read: JSON.parse, write: JSON.stringify }, { name, storedFor, backup });

/** Text that the phone encrypts. Its names allow no colons, and can't be listed. */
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
