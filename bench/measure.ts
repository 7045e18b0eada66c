/** One line of the table: how much more something costs than what it is compared with. */
export interface Row {
  what: string;
  comparedWith: string;
  ratio: number;
  /** The highest ratio allowed. */
  limit?: number;
}

/** Each `bench/<name>.bench.ts` exports one as `rows`. */
export type Rows = () => Promise<Row[]>;

type Task = () => unknown;
type Measure = () => Promise<number>;

/** In milliseconds. */
const timeForAll = 5000;
const minTurns = 5;

/**
 * The ratio of two measurements. They take turns, and the lowest of each counts, as other work on
 * the machine can only make them slower.
 */
export async function leastRatio(
  measure: Measure,
  measureBase: Measure,
  time = timeForAll,
): Promise<number> {
  let [least, leastOfBase] = [Infinity, Infinity];
  const end = performance.now() + time;
  for (let turn = 0; turn < minTurns || performance.now() < end; turn++) {
    leastOfBase = Math.min(leastOfBase, await measureBase());
    least = Math.min(least, await measure());
  }
  return least / leastOfBase;
}

/** The ratio of the times that two tasks take. */
export const timeRatio = (task: Task, base: Task): Promise<number> =>
  leastRatio(timing(task), timing(base));

const timing = (task: Task) => async () => {
  const start = performance.now();
  await task();
  return performance.now() - start;
};
