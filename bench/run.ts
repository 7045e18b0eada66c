import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';

import type { Row, Rows } from './measure';

/** Runs the benchmarks named on the command line, or all, and prints their results. */
async function run(names: string[]): Promise<void> {
  const files = readdirSync(__dirname).filter((file) => file.endsWith('.bench.ts'));
  const wanted = files.filter((file) => !names.length || names.includes(file.split('.')[0] ?? ''));
  let isOver = false;
  for (const file of wanted) {
    const isOneOver = wanted.length > 1 ? await runAlone(file) : await measure(file);
    isOver ||= isOneOver;
  }
  process.exit(isOver ? 1 : 0);
}

/** Returns whether something took longer than it may. */
async function measure(file: string): Promise<boolean> {
  const { rows } = (await import(join(__dirname, file))) as { rows: Rows };
  const measured = await rows();
  for (const row of measured) console.log(lineOf(row));
  return measured.some(({ ratio, limit }) => limit !== undefined && ratio > limit);
}

/** In a process of its own, with which its phones end: they would go on asking a server that has stopped. */
async function runAlone(file: string): Promise<boolean> {
  const given = [...process.execArgv, __filename, file.split('.')[0] ?? ''];
  const [code] = await once(spawn(process.execPath, given, { stdio: 'inherit' }), 'exit');
  return code !== 0;
}

function lineOf({ what, comparedWith, ratio, limit }: Row): string {
  const number = ratio.toFixed(2).padStart(7);
  const verdict = limit === undefined ? '' : ratio > limit ? `OVER ${limit}` : `at most ${limit}`;
  return `${number}  ${verdict.padEnd(12)}  ${what}, compared with ${comparedWith}`;
}

void run(process.argv.slice(2));
