/*
 * Keeps a business's stock with the inventory service and mirrors it in `sharedItems`.
 * `stockLoader` fetches the list, and `applyInventoryAction` sends one change and puts the answer
 * into that list through `show`. Each change carries an event id that is remembered in the
 * `inventory` slice until it succeeds, so a repeated attempt goes out under the same id. While
 * older stock on the phone awaits migration, nothing is loaded or changed here, and
 * `preserveStock` only copies it.
 */
import { failureOf } from '@/base/failure';
import type { Fields } from '@/base/fields';
import { randomLetters } from '@/base/randomLetters';
import {
  applyOwnInventoryAction,
  type BrovikInventoryItem,
  type BrovikStockAction,
  listOwnInventory,
} from '../records/work/inventory';
import { formerStockKey } from '../storedKeys';
import { workspaceAlert } from '../workspace/alerts';
import { isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import type { Workspace, WorkspaceJob } from '../workspace/workspace.types';
import { awaitsMigration, inventory, isStockShared } from './inventory';

const isPending = (workspace: Workspace): boolean =>
  awaitsMigration(inventory.of(workspace).inventoryItems);

export const stockLoader = loader({
  what: 'stock',
  inputs: (workspace) => isStockShared && isBusiness(workspace) && !isPending(workspace) && [],
  load: ({ me }) => listOwnInventory(me),
  changes: (workspace) => inventory.of(workspace).sharedItems,
  take: (workspace, sharedItems) => inventory.change(workspace, { sharedItems }),
  failure: 'Your stock could not be loaded.',
});

/** Keeps a copy of what this phone had, each list once. */
export const preserveStock: WorkspaceJob = {
  // Lists are compared by their JSON text, so running this again with unchanged stock adds
  // nothing, while changed stock is added as a further list. A failed write is only logged.
  inputs: (workspace) => isPending(workspace) && [],
  start(workspace) {
    const { inventoryItems } = inventory.of(workspace);
    const text = JSON.stringify(inventoryItems);
    formerStockKey
      .change((lists) =>
        lists?.some((list) => JSON.stringify(list) === text)
          ? lists
          : [...(lists ?? []), inventoryItems],
      )
      .catch((error) => console.warn('[BM inventory] former stock not copied', error));
  },
};

const mostEvents = 100;

/** The id under which an event is sent again until the service has answered. */
function idOf(workspace: Workspace, content: readonly unknown[], prefix: string, letters: number) {
  // The same business, content and order of fields give the same key, and so the same id on a
  // second try. Another quantity gives another key and counts as a new event.
  const key = JSON.stringify([workspace.me, ...content]);
  const known = inventory.of(workspace).eventIds;
  const id = known[key] ?? `${prefix}-${Date.now()}-${randomLetters(letters)}`;
  // The used key moves to the end, and `slice(1 - mostEvents)` keeps the last 99 of the others,
  // which makes 100 at most. The ids that went unused longest are dropped first.
  const others = Object.entries(known).filter(([each]) => each !== key);
  inventory.change(workspace, {
    eventIds: Object.fromEntries([...others.slice(1 - mostEvents), [key, id]]),
  });
  return { id, key };
}

/**
 * Needed after a success: without it, adding one yard twice would send the second yard under the
 * first one's id.
 */
const forget = (workspace: Workspace, ...keys: string[]) =>
  inventory.change(workspace, ({ eventIds }) => ({
    eventIds: Object.fromEntries(Object.entries(eventIds).filter(([key]) => !keys.includes(key))),
  }));

/**
 * Workspaces with a change under way. Being weak, the set doesn't keep a closed workspace in
 * memory.
 */
const acting = new WeakSet<Workspace>();

/** Has the service change a material. Null if it didn't, which was told. */
export async function applyInventoryAction(
  workspace: Workspace,
  id: string,
  action: BrovikStockAction['action'],
  data: Fields,
): Promise<BrovikInventoryItem | null> {
  if (isPending(workspace)) {
    workspaceAlert(
      workspace,
      'warning',
      'Inventory Migration Pending',
      'Existing local stock is preserved. Verify its business ownership before moving it to the new inventory service.',
    );
    return null;
  }
  if (!isBusiness(workspace) || !stockLoader.hasLoaded(workspace)) {
    const message = 'Load your business inventory before saving.';
    workspaceAlert(workspace, 'warning', 'Inventory Unavailable', message);
    return null;
  }
  // A second press during a change gives null without an alert. Check and mark happen before the
  // first `await`, so two calls can't both get through, and `finally` clears the mark after a
  // failure too.
  if (acting.has(workspace)) return null;
  acting.add(workspace);
  const event = idOf(workspace, [id, action, data], 'STOCK', 10);
  try {
    const changed = await applyOwnInventoryAction(workspace.me, {
      id,
      eventId: event.id,
      action,
      data,
    });
    forget(workspace, event.key);
    show(workspace, changed);
    return changed;
  } catch (error) {
    const { message } = failureOf(error, 'Inventory service unavailable. Please try again.');
    workspaceAlert(workspace, 'error', 'Inventory Update Failed', message);
    return null;
  } finally {
    acting.delete(workspace);
  }
}

/**
 * Replaces the material where it stands, or puts a new one first. Archived ones are then filtered
 * out, which is how an `archive` action takes its material off the list.
 */
const show = (workspace: Workspace, changed: BrovikInventoryItem): void =>
  inventory.change(workspace, ({ sharedItems }) => {
    const isKnown = sharedItems.some(({ id }) => id === changed.id);
    const items = isKnown
      ? sharedItems.map((item) => (item.id === changed.id ? changed : item))
      : [changed, ...sharedItems];
    return { sharedItems: items.filter(({ archivedAt }) => archivedAt === null) };
  });

/** Sent again after a lost answer, it is the same material. */
export async function createSharedMaterial(workspace: Workspace, material: Fields) {
  // The material's own id is remembered as well. It is part of the event's content, so a fresh one
  // on each try would also make a fresh event. Both are forgotten only after success.
  const { id, key } = idOf(workspace, ['new', material], 'MAT', 8);
  const created = await applyInventoryAction(workspace, id, 'create', material);
  if (created) forget(workspace, key);
  return created;
}
