import { keyValue } from '@/platform/storage/keyValue';
import { keyedQueue } from '../async';

/** A list that the phone keeps for each of its accounts. Without an owner there is none. */
interface OwnedList<Item> {
  load(owner: string): Promise<Item[]>;
  /** Hands the list of that moment to the change, which returns the new one. */
  change(owner: string, change: (items: Item[]) => Item[]): Promise<Item[]>;
}

const enqueue = keyedQueue();

export function ownedList<Item>(
  keyPrefix: string,
  readItems: (stored: unknown[]) => Item[],
): OwnedList<Item> {
  return {
    async load(owner) {
      if (!owner) return [];
      const key = keyPrefix + owner;
      const stored = parseList(await keyValue.get(key));
      return readItems(stored ?? (await enqueue(key, () => readOrSetAside(key))));
    },
    async change(owner, change) {
      if (!owner) return [];
      const key = keyPrefix + owner;
      return enqueue(key, async () => {
        const items = change(readItems(await readOrSetAside(key)));
        await keyValue.set(key, JSON.stringify(items));
        return items;
      });
    },
  };
}

function parseList(text: string | null): unknown[] | null {
  if (!text) return [];
  try {
    const stored: unknown = JSON.parse(text);
    return Array.isArray(stored) ? stored : null;
  } catch {
    return null;
  }
}

/** What can't be read moves to another key: the list goes on empty, and nothing is lost. */
export async function readOrSetAside(key: string): Promise<unknown[]> {
  const text = await keyValue.get(key);
  const list = parseList(text);
  if (list || !text) return list ?? [];
  console.warn('[Storage] unreadable list set aside', key);
  await keyValue.set(`unreadable:${key}`, text);
  await keyValue.remove(key);
  return [];
}
