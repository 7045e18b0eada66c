import type { WorkspaceRoom } from '../workspace/workspace.types';
import { catalog, catalogLoader, storageLoader } from './catalog';
import { entryForm } from './entryForm';

export const showcase: WorkspaceRoom = {
  slices: [catalog, entryForm],
  jobs: [catalogLoader, storageLoader],
};
