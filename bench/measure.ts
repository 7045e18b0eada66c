/** One line of the table: how much more something costs than what it is compared with. */
export interface Row {
  what: string;
  comparedWith: string;
  ratio: number;
  /** The ratio that must not be passed. */
  limit?: number;
}

/** What a file `bench/<name>.bench.ts` exports as `rows`. */
export type Rows = () => Promise<Row[]>;

type Task = () => unknown;

/** In milliseconds. */
const timeForAll = 5000;
const fewestTurns = 5;

async function timeOf(task: Task): Promise<number> {
  const start = performance.now();
  await task();
  return performance.now() - start;
}

/**
 * How many times as long one task takes as another. They take turns, and the quickest turn of each
 * counts: whatever else the machine does can only slow one down.
 */
export async function timeRatio(task: Task, base: Task): Promise<number> {
  let [quickest, quickestBase] = [Infinity, Infinity];
  const end = performance.now() + timeForAll;
  for (let turn = 0; turn < fewestTurns || performance.now() < end; turn++) {
    quickestBase = Math.min(quickestBase, await timeOf(base));
    quickest = Math.min(quickest, await timeOf(task));
  }
  return quickest / quickestBase;
}
