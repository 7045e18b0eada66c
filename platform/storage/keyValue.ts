import { openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';

import type { ListableStore } from './keyValue.types';

export const keyValue: ListableStore = {
  async get(key) {
    const database = await openStore();
    const row = await database.getFirstAsync<{ value: string }>(
      'SELECT value FROM storage WHERE key = ?',
      key,
    );
    return row?.value ?? null;
  },
  async set(key, value) {
    const database = await openStore();
    await database.runAsync('REPLACE INTO storage (key, value) VALUES (?, ?)', key, value);
  },
  async remove(key) {
    const database = await openStore();
    await database.runAsync('DELETE FROM storage WHERE key = ?', key);
  },
  async move(from, to) {
    const database = await openStore();
    await database.runAsync('UPDATE OR REPLACE storage SET key = ? WHERE key = ?', to, from);
  },
  async keys(prefix) {
    const database = await openStore();
    const rows = await database.getAllAsync<{ key: string }>('SELECT key FROM storage');
    return rows.map(({ key }) => key).filter((key) => key.startsWith(prefix));
  },
};

let opened: Promise<SQLiteDatabase> | undefined;

function openStore(): Promise<SQLiteDatabase> {
  opened ??= openDatabase().catch((error) => {
    opened = undefined;
    throw error;
  });
  return opened;
}

/** The app and each feature with a runtime of its own have a connection to the same file. */
async function openDatabase(): Promise<SQLiteDatabase> {
  const database = await openDatabaseAsync('ExpoSQLiteStorage');
  // Without it, a write fails at once while another connection writes. In milliseconds.
  await database.execAsync('PRAGMA busy_timeout = 10000');
  // Reads don't wait for writes then. It fails while another connection does the same, for both.
  await database.execAsync('PRAGMA journal_mode = WAL').catch(() => {});
  await database.execAsync(
    'CREATE TABLE IF NOT EXISTS storage (key TEXT PRIMARY KEY NOT NULL, value TEXT)',
  );
  return database;
}
