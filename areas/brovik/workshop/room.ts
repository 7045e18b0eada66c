import type { WorkspaceRoom } from '../workspace/workspace.types';
import { assignment, staff, staffChanges, staffLoader } from './staff';

export const workshop: WorkspaceRoom = {
  slices: [staff, assignment],
  jobs: [staffLoader],
  unsent: [staffChanges],
};
