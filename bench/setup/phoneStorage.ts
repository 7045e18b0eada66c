import { mkdtempSync, rmSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { keyValue } from '@/platform/storage/keyValue';

/** Keeps the phone's entries on the disk, as a phone does. Returns what removes them again. */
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
    files.set(key, file);
  };
  return () => rmSync(folder, { recursive: true });
}
