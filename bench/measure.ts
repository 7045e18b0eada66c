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
type Measure = () => Promise<number>;

/** In milliseconds. */
const timeForAll = 5000;
const minTurns = 5;

/**
 * How much more one measurement gives than another. They take turns, and the least of each counts:
 * whatever else the machine does can only slow one down.
 */
export async function leastRatio(measure: Measure, measureBase: Measure): Promise<number> {
  let [least, leastOfBase] = [Infinity, Infinity];
  const end = performance.now() + timeForAll;
  for (let turn = 0; turn < minTurns || performance.now() < end; turn++) {
    leastOfBase = Math.min(leastOfBase, await measureBase());
    least = Math.min(least, await measure());
  }
  return least / leastOfBase;
}

/** How many times as long one task takes as another. */
export const timeRatio = (task: Task, base: Task): Promise<number> =>
  leastRatio(timing(task), timing(base));

const timing = (task: Task) => async () => {
  const start = performance.now();
  await task();
  return performance.now() - start;
};
