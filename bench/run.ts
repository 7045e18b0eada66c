import { readdirSync } from 'node:fs';
import { join } from 'node:path';

import type { Row, Rows } from './measure';

/** Runs the benchmarks named on the command line, or all, and prints their results. */
async function run(names: string[]): Promise<void> {
  const files = readdirSync(__dirname).filter((file) => file.endsWith('.bench.ts'));
  const wanted = files.filter((file) => !names.length || names.includes(file.split('.')[0] ?? ''));
  let isOver = false;
  for (const file of wanted) {
    const { rows } = (await import(join(__dirname, file))) as { rows: Rows };
    for (const row of await rows()) {
      console.log(lineOf(row));
      isOver ||= row.limit !== undefined && row.ratio > row.limit;
    }
  }
  process.exit(isOver ? 1 : 0);
}

function lineOf({ what, comparedWith, ratio, limit }: Row): string {
  const number = ratio.toFixed(2).padStart(7);
  const verdict = limit === undefined ? '' : ratio > limit ? `OVER ${limit}` : `at most ${limit}`;
  return `${number}  ${verdict.padEnd(12)}  ${what}, compared with ${comparedWith}`;
}

void run(process.argv.slice(2));
