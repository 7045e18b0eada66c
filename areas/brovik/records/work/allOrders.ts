import type { Fields } from '@/base/fields';
import { listOrders } from '@/contract/tailoringOrders';
import { runProcedure } from '@/server/runProcedure';
import { listRows } from '../mapping/rows';
import { type BrovikOrder, brovikOrderFromRow, ordersTable as table } from './orders';
import { readProductionQueue } from './production';

const mostVersions = 1000;

/** Which orders there are, and when the server has stored each. */
async function listVersions(ownerUid: string): Promise<Fields[]> {
  const versions: Fields[] = [];
  for (;;) {
    const last = versions.at(-1)?.id;
    const page = await listRows(table, {
      columns: ['id', 'changed_at'],
      either: { columns: ['business_uid', 'tailor_uid'], is: ownerUid },
      // Pages by number would skip orders that come or go meanwhile.
      conditions: last ? [['id', 'gt', last]] : [],
      sorted: ['id'],
      limit: mostVersions,
    });
    versions.push(...page);
    if (page.length < mostVersions) return versions;
  }
}

/** How many orders come with one answer. */
const most = { whole: 50, short: 250 };

async function readOrders(ids: readonly string[], size: keyof typeof most): Promise<BrovikOrder[]> {
  const found: BrovikOrder[] = [];
  for (let start = 0; start < ids.length; start += most[size]) {
    const part = ids.slice(start, start + most[size]);
    const rows = await (size === 'whole'
      ? listRows(table, { where: { id: part } })
      : runProcedure(listOrders, { p_ids: part }));
    found.push(...rows.map(brovikOrderFromRow));
  }
  return found;
}

/**
 * All orders of a business, however many there are. Loads only those that aren't known as they are now: what
 * the phone has whole again whole, and otherwise those that are over in short.
 */
export async function refreshBrovikOrders(
  ownerUid: string,
  known: readonly BrovikOrder[],
): Promise<BrovikOrder[]> {
  const queue = await readProductionQueue();
  if (queue) return queue;
  const found = new Map(known.map((order) => [order.id, order]));
  const versions = await listVersions(ownerUid);
  const changed = versions
    .filter(({ id, changed_at: time }) => found.get(String(id))?.changedAt !== time)
    .map(({ id }) => String(id));
  const isWhole = (id: string) => found.get(id)?.isShort === false;
  const loaded = [
    ...(await readOrders(changed.filter(isWhole), 'whole')),
    ...(await readOrders(
      changed.filter((id) => !isWhole(id)),
      'short',
    )),
  ];
  for (const order of loaded) found.set(order.id, order);
  return versions.flatMap(({ id }) => found.get(String(id)) ?? []);
}
