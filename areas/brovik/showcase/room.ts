import type { WorkspaceRoom } from '../workspace/workspace.types';
import { catalog, catalogLoader, storageLoader } from './catalog';
import { entryForm } from './entryForm';
import { market, marketFeed, marketSearch } from './listings/market';

export const showcase: WorkspaceRoom = {
  slices: [catalog, entryForm, market],
  jobs: [catalogLoader, storageLoader, marketFeed, marketSearch],
};
