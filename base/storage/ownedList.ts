import type { StoredKey } from './storedKey';

/** A list that the phone keeps for each of its accounts. Without an owner there is none. */
interface OwnedList<Item> {
  load(owner: string): Promise<Item[]>;
  /** Hands the list of that moment to the change, which returns the new one. */
  change(owner: string, change: (items: Item[]) => Item[]): Promise<Item[]>;
}

export function ownedList<Item>(
  key: StoredKey<Item[]>,
  readItems: (stored: unknown[]) => Item[],
): OwnedList<Item> {
  const itemsOf = (stored: unknown) => readItems(Array.isArray(stored) ? stored : []);
  return {
    load: async (owner) => (owner ? itemsOf(await key.of(owner).get()) : []),
    change: async (owner, change) =>
      owner ? key.of(owner).change((stored) => change(itemsOf(stored))) : [],
  };
}
