import type { StoredKey } from './storedKey';

/** A stored list per account. Always empty without an owner. */
interface OwnedList<Item> {
  load(owner: string): Promise<Item[]>;
  /** Stores and returns what `change` makes of the current list. */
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
