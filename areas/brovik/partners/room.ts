/*
 * Registers the sublet features with the workspace: their state, loaders, order gate, actions and
 * the targets that a notice can open.
 */
import { openOnceListed } from '../workspace/pendingTargets';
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
    // The section is opened at once, but the deal only when its notice is in the list, as the
    // notice may not have been loaded yet.
    business_sublet(workspace, noticeId) {
      openSection(workspace, 'to_sublet');
      openOnceListed(
        workspace,
        () => subletNotices.of(workspace).subletNotices.find(({ id }) => id === noticeId),
        () => openNoticedDeal(workspace, noticeId),
      );
    },
    sublet_notice: openNoticedDeal,
  },
};
