import type { WorkspaceRoom } from '../workspace/workspace.types';
import { subletDesk, subletOffersLoader } from './subletDesk';
import { subletReturnGate } from './subletSteps';
import { sublets, subletsLoader } from './sublets';

export const partners: WorkspaceRoom = {
  slices: [sublets, subletDesk],
  jobs: [subletsLoader, subletOffersLoader],
  orderGates: [subletReturnGate],
};
