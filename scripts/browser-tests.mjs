// Runs the tests in the browser. Files that fail run once more when the machine is quiet: a phone may
// have been too slow among all others. What passes only then is named, as it needs mending.
import { readdirSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { run } from 'node:test';
import { spec } from 'node:test/reporters';

/** Returns the files with a test that failed. */
async function runFiles(files, concurrency) {
  const failed = new Set();
  const events = run({ files, concurrency, timeout: 480_000, forceExit: true });
  events.on('test:fail', ({ file }) => failed.add(file));
  for await (const line of events.compose(spec)) process.stdout.write(line);
  return [...failed];
}

const names = readdirSync('e2e').filter((name) => name.endsWith('.e2e.ts'));
const files = names.map((name) => `${process.cwd()}/e2e/${name}`);
// More would take longer: the browsers draw on the processor, and keep each other waiting.
const failed = await runFiles(files, Math.ceil(availableParallelism() / 2));
if (failed.length) {
  console.log('\nOnce more, one after another:');
  const broken = await runFiles(failed, 1);
  const unsteady = failed.filter((file) => !broken.includes(file));
  if (unsteady.length) console.log(`\nUnsteady, to be mended: ${unsteady.join(', ')}`);
  process.exitCode = broken.length ? 1 : 0;
}
