import { failureOf } from '@/base/failure';
import { type BrovikCatalogItem, listBrovikCatalog } from '../records/showcase/catalogue';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';

/** The finished works of the business, the newest first. */
export const catalog = slice(
  'catalog',
  () => ({ catalog: [] as BrovikCatalogItem[], catalogLoading: true, catalogError: '' }),
  ['catalog'],
);

export const catalogLoader = loader({
  what: 'catalog',
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
  load: ({ me }) => listBrovikCatalog(me),
  take: (workspace, loaded) =>
    catalog.change(workspace, { catalog: loaded, catalogLoading: false, catalogError: '' }),
  onFailure: (workspace, error) =>
    catalog.change(workspace, {
      catalogLoading: false,
      catalogError: failureOf(error, 'Could not load your Catalog.').message,
    }),
});
