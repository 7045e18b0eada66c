import type { WorkspaceRoom } from '../workspace/workspace.types';
import { catalog, catalogLoader, storageLoader } from './catalog';
import { entryForm } from './entryForm';
import { listingForms } from './listings/listingForm';
import { market, marketFeed, marketSearch } from './listings/market';

export const showcase: WorkspaceRoom = {
  slices: [catalog, entryForm, market, listingForms],
  jobs: [catalogLoader, storageLoader, marketFeed, marketSearch],
};
