import type { WorkspaceRoom } from '../workspace/workspace.types';
import { eligibility } from './eligibility';
import { films } from './films';
import { receipts } from './receipts';

export const proof: WorkspaceRoom = {
  slices: [films, receipts, eligibility],
};
