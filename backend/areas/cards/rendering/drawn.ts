import { createHash } from 'node:crypto';
import { serialize } from 'node:v8';

import { Refusal } from '../../area';
import type { Drawings, Order } from './drawer';
import { draw } from './drawers';

/** People whose orders are drawn at the same time. */
const maxServed = 4;
/** Orders of one person that wait. */
const maxWaiting = 10;
const maxKept = 100;
/** In bytes; larger ones are drawn again. */
const maxKeptSize = 2_000_000;

const served = new Set<string>();
const waiting: { person: string; start: () => void }[] = [];
/** What was drawn last, by its order. */
const kept = new Map<string, unknown>();

/** Each person has one drawing at a time, so that nobody keeps the others waiting. */
export async function drawn<Name extends keyof Drawings>(
  person: string,
  name: Name,
  ...given: Parameters<Drawings[Name]>
): Promise<Awaited<ReturnType<Drawings[Name]>>> {
  type Result = Awaited<ReturnType<Drawings[Name]>>;
  const key = createHash('sha256')
    .update(serialize([name, given]))
    .digest('base64');
  if (kept.has(key)) return kept.get(key) as Result;
  await turnOf(person);
  try {
    const result = kept.get(key) ?? (await draw({ name, given } as Order));
    const { length = 0 } = result as { length?: number };
    if (length <= maxKeptSize) kept.set(key, result);
    const [oldest] = kept.keys();
    if (oldest && kept.size > maxKept) kept.delete(oldest);
    return result as Result;
  } finally {
    served.delete(person);
    startNext();
  }
}

async function turnOf(person: string): Promise<void> {
  if (waiting.filter((order) => order.person === person).length >= maxWaiting) {
    throw new Refusal(429, 'too_many_drawings', 'Wait until your other cards are drawn.');
  }
  await new Promise<void>((start) => {
    waiting.push({ person, start });
    startNext();
  });
}

function startNext(): void {
  if (served.size >= maxServed) return;
  const index = waiting.findIndex(({ person }) => !served.has(person));
  const [next] = index < 0 ? [] : waiting.splice(index, 1);
  if (!next) return;
  served.add(next.person);
  next.start();
}
