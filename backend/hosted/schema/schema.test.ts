/*
 * Checks that `readSchema` refuses badly named or misplaced SQL, using small temporary folders.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { readSchema } from './schema';

// Numbers are compared after parsing, so `7` and `07` clash. The policy is quoted from its own
// line only.
test.each([
  ['two tables of one number', { '7-a.sql': '', '07-b.sql': '' }, 'have the same number'],
  ['a table without a number', { 'a.sql': '' }, 'has to begin with a number'],
  [
    'a rule that would be lost',
    { '7-a.sql': 'create table a ();\ncreate policy "b" on a;' },
    'Move "create policy "b" on a;" out of tables/',
  ],
])('%s is refused with a sentence', (_case, files, sentence) => {
  const folder = mkdtempSync(join(tmpdir(), 'orvanta-schema-'));
  // Files count as tables only directly inside a folder of this name.
  mkdirSync(join(folder, 'tables'));
  for (const [name, sql] of Object.entries(files)) {
    writeFileSync(join(folder, 'tables', name), sql);
  }
  expect(() => readSchema([folder])).toThrow(sentence);
  rmSync(folder, { recursive: true });
});
