/*
 * Replaces the shared `keyValue` methods with ones that keep each entry in a file of a temporary
 * folder. The map from keys to files is in memory, so only entries set here are found.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { keyValue } from '@/platform/storage/keyValue';

/** Stores entries on disk, as phones do. Returns a function that deletes them. */
export function storeOnDisk(): () => void {
  const folder = mkdtempSync(join(tmpdir(), 'orvanta-phone-'));
  const files = new Map<string, string>();
  keyValue.get = async (key) => {
    const file = files.get(key);
    return file ? readFile(file, 'utf8') : null;
  };
  keyValue.set = async (key, value) => {
    const file = files.get(key) ?? join(folder, String(files.size));
    await writeFile(file, value);
    // Noted after the write, so that `get` doesn't look for a file that isn't there yet.
    files.set(key, file);
  };
  return () => rmSync(folder, { recursive: true });
}
