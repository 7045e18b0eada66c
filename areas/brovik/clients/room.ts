import type { WorkspaceRoom } from '../workspace/workspace.types';
import { clientBook, clientBookLoader, clientKind } from './book/clientBook';
import { linkedBusinesses, linkedBusinessesLoader } from './book/colleagues';

export const clients: WorkspaceRoom = {
  slices: [clientBook, linkedBusinesses],
  jobs: [clientBookLoader, linkedBusinessesLoader],
  unsent: [clientKind],
};
