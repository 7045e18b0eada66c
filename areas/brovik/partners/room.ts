import type { WorkspaceRoom } from '../workspace/workspace.types';
import { subletActions } from './subletActions';
import { openNoticedDeal, openSection, subletDesk, subletOffersLoader } from './subletDesk';
import { subletNotices, subletNoticesLoader } from './subletNotices';
import { subletReturnGate } from './subletSteps';
import { sublets, subletsLoader } from './sublets';

export const partners: WorkspaceRoom = {
  slices: [sublets, subletDesk, subletNotices],
  jobs: [subletsLoader, subletOffersLoader, subletNoticesLoader],
  orderGates: [subletReturnGate],
  actionSources: [subletActions],
  targets: {
    business_sublet: (workspace) => openSection(workspace, 'to_sublet'),
    sublet_notice: openNoticedDeal,
  },
};
