import { failureOf } from '@/base/failure';
import type { ReplyOf } from '@/contract/api';
import { catalogStorage, removeCatalogMedia } from '@/contract/catalogMedia';
import { ask } from '@/server/ask';
import { policiesTable } from '../records/money/policies';
import { type BrovikCatalogItem, listBrovikCatalog } from '../records/showcase/catalogue';
import type { CatalogMedia } from '../records/showcase/media';
import { isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

interface CatalogFile {
  catalogEntryId: string;
  storageKey: string;
}

type Allowance = ReplyOf<typeof catalogStorage>;

interface CatalogState extends Partial<Allowance> {
  catalog: readonly BrovikCatalogItem[];
  storageError: string;
  /** Files that no work has any more. They are deleted with the next connection. */
  unusedFiles: readonly CatalogFile[];
  /** Rises with each upload. */
  uploads: number;
  /** What the list shows of them, also after a look at one. */
  search: string;
  isRecent: boolean;
  /** Covers the list, also for those who come back from another tab. */
  openedId: string;
}

/** The finished works of the business, the newest first, and the room that it has for their media. */
export const catalog = slice<CatalogState>(
  'catalog',
  () => ({
    catalog: [],
    storageError: '',
    unusedFiles: [],
    uploads: 0,
    search: '',
    isRecent: false,
    openedId: '',
  }),
  ['catalog', 'unusedFiles'],
);

export const catalogLoader = loader({
  what: 'catalog',
  inputs: (workspace) => isBusiness(workspace) && [],
  load: ({ me }) => listBrovikCatalog(me),
  changes: (workspace) => catalog.of(workspace).catalog,
  take: (workspace, loaded) => catalog.change(workspace, { catalog: loaded }),
  failure: 'Could not load your Catalog.',
  watch: ({ me }) => ({ brovik_catalog: `tailor_uid=eq.${me}` }),
  gather: 500,
});

/** Has files deleted that no form needs any more. The server keeps those that a stored work shows. */
export const giveUpMedia = (
  workspace: Workspace,
  catalogEntryId: string,
  media: readonly Pick<CatalogMedia, 'storageKey'>[],
): void =>
  catalog.change(workspace, ({ unusedFiles }) => ({
    unusedFiles: [
      ...unusedFiles,
      ...media
        .filter(({ storageKey }) => storageKey)
        .map(({ storageKey }) => ({ catalogEntryId, storageKey })),
    ],
  }));

/** Returns those that the server has deleted. */
async function removeFiles(files: readonly CatalogFile[]): Promise<CatalogFile[]> {
  const removed: CatalogFile[] = [];
  for (const file of files) {
    try {
      await ask(removeCatalogMedia, file);
      removed.push(file);
    } catch (error) {
      // It stays in the list for the next time.
      console.warn('[Brovik] catalog media not removed', error);
    }
  }
  return removed;
}

/** Asks how much room is left, after the server has deleted what nobody needs. */
export const storageLoader = loader({
  what: 'catalog storage',
  inputs: (workspace) => {
    const { uploads, unusedFiles } = catalog.of(workspace);
    return isBusiness(workspace) && [uploads, unusedFiles.length];
  },
  // The office may change the limits.
  watch: () => ({ [policiesTable]: 'id=eq.default' }),
  async load(workspace) {
    const removed = await removeFiles(catalog.of(workspace).unusedFiles);
    return { removed, allowance: await ask(catalogStorage) };
  },
  take: (workspace, { removed, allowance }) =>
    catalog.change(workspace, ({ unusedFiles }) => ({
      ...allowance,
      storageError: '',
      unusedFiles: unusedFiles.filter((file) => !removed.includes(file)),
    })),
  onFailure: (workspace, error) =>
    catalog.change(workspace, {
      storageError: failureOf(error, 'Catalog storage status unavailable').message,
    }),
});
