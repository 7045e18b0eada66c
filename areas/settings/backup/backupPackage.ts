import { type Fields, fieldsOf, isFields, numberOf, textOf } from '@/base/fields';
import { portableModules } from './backupModules';

export const backupVersion = '1.0';

interface ModulePayload {
  version: string;
  items: readonly object[];
}

/** Its form is also that of exported files, so other versions of the app must be able to read it. */
export interface BackupPackage {
  backupId: string;
  backupVersion: string;
  ownerUid: string;
  /** For people. Older packages don't have it. */
  ownerName?: string;
  /** In milliseconds. */
  createdAt: number;
  categories: readonly string[];
  modules: Partial<Record<string, ModulePayload>>;
  /** Those of the module once more, for old versions of the app. */
  contacts: readonly object[];
}

export type BackupIndexEntry = Pick<BackupPackage, 'backupId' | 'createdAt' | 'categories'>;

const invalid = 'This file is not a valid Orvanta backup package';

const isList = (value: unknown): value is Fields[] => Array.isArray(value) && value.every(isFields);

/** The saved items of a part of the data. Null if the package has none; throws if they are damaged. */
export function itemsOf(backup: object, key: string): readonly Fields[] | null {
  const { modules = {}, contacts }: Fields = { ...backup };
  if (!isFields(modules)) throw new Error(invalid);
  const payload = modules[key] ?? (key === 'contacts' && contacts ? { items: contacts } : null);
  if (payload === null) return null;
  const { items } = fieldsOf(payload);
  if (!isList(items)) throw new Error(invalid);
  return items;
}

/** Reads the text of a file, and refuses what is damaged or no backup. */
export function readBackupPackage(text: string): BackupPackage {
  const trimmed = text.trim();
  if (!trimmed) throw new Error('Import package is empty');
  let backup: unknown;
  try {
    backup = JSON.parse(trimmed);
  } catch {
    throw new Error('Invalid Orvanta import package');
  }
  const fields = fieldsOf(backup);
  if (!textOf(fields.backupId) || !fields.backupVersion || !fields.createdAt) {
    throw new Error(invalid);
  }
  for (const { key } of portableModules) itemsOf(fields, key);
  return backup as BackupPackage;
}

/** What a file holds, to be shown before it is restored. */
export function previewImportPackage(text: string) {
  const backup = readBackupPackage(text);
  const modules = Object.entries(fieldsOf(backup.modules));
  const hasCategories = Array.isArray(backup.categories);
  const version = String(backup.backupVersion);
  return {
    ok: true,
    backupId: backup.backupId,
    backupVersion: version,
    ownerUid: textOf(backup.ownerUid),
    ownerName: textOf(backup.ownerName),
    createdAt: numberOf(backup.createdAt),
    categories: hasCategories ? backup.categories.map(String) : modules.map(([key]) => key),
    contactsCount: itemsOf(backup, 'contacts')?.length ?? 0,
    moduleCounts: Object.fromEntries(
      modules.map(([key]) => [key, itemsOf(backup, key)?.length ?? 0]),
    ),
    warnings: [
      ...(version === backupVersion ? [] : [`Backup version differs: ${version}`]),
      ...(hasCategories ? [] : ['No categories list found']),
    ],
  };
}
