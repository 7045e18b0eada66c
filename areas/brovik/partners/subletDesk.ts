import { orders } from '../orders/orders';
import { type BrovikSubletOffer, listSubletOffersForBusiness } from '../records/work/subletOffers';
import {
  type BrovikSublet,
  type BrovikSubletAuditEvent,
  type BrovikSubletProgressEntry,
  listSubletAuditForSublet,
  listSubletProgress,
  listSubletsForBusiness,
} from '../records/work/sublets';
import { workspaceAlert } from '../workspace/alerts';
import { frame, openTab } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';
import { emptyDraft, type SubletOfferDraft } from './scopes';
import { newestNotice, settleSubletNotices, subletNotices } from './subletNotices';
import { sublets } from './sublets';

export type SubletSection = 'to_sublet' | 'outgoing' | 'incoming' | 'completed';

interface SubletRecords {
  progress: BrovikSubletProgressEntry[];
  audit: BrovikSubletAuditEvent[];
}

interface SubletDesk {
  subletSection: SubletSection;
  subletOffers: BrovikSubletOffer[];
  openOfferId: string;
  openSubletId: string;
  /** The order that is being offered, or "". */
  parentOrderId: string;
  /** Offers that are being written, by order. */
  drafts: Readonly<Record<string, SubletOfferDraft>>;
  /** What the last step has led to. */
  subletStatusText: string;
  /** By the sublet's id. */
  records: Readonly<Record<string, SubletRecords>>;
}

/** What the Sublet tab shows. */
export const subletDesk = slice<SubletDesk>(
  'subletDesk',
  () => ({
    subletSection: 'to_sublet',
    subletOffers: [],
    openOfferId: '',
    openSubletId: '',
    parentOrderId: '',
    drafts: {},
    subletStatusText: '',
    records: {},
  }),
  ['drafts'],
);

/** What has been written for the order that is being offered. */
export const draftOf = ({ drafts, parentOrderId }: SubletDesk): SubletOfferDraft =>
  drafts[parentOrderId] ?? emptyDraft;

export const tellOfSublets = (workspace: Workspace, subletStatusText: string): void =>
  subletDesk.change(workspace, { subletStatusText });

/** Shows an offer, or the work that came of one, without the words about another one. */
export const openDeal = (
  workspace: Workspace,
  deal: Partial<Pick<SubletDesk, 'openOfferId' | 'openSubletId'>>,
): void => subletDesk.change(workspace, { subletStatusText: '', ...deal });

/** Shows the list again. */
export const closeDeal = (workspace: Workspace): void =>
  openDeal(workspace, { openOfferId: '', openSubletId: '' });

export const openSection = (workspace: Workspace, subletSection: SubletSection): void =>
  subletDesk.change(workspace, {
    subletSection,
    openOfferId: '',
    openSubletId: '',
    subletStatusText: '',
  });

/** Shows what a notice is about, with its list behind it. A handshake stands above all lists. */
export function openNoticedDeal(workspace: Workspace, noticeId: string): void {
  const notice = subletNotices.of(workspace).subletNotices.find(({ id }) => id === noticeId);
  if (!notice) return;
  const { subletId: openSubletId, offerId: openOfferId, action } = notice;
  const isOfWork = Boolean(openSubletId || openOfferId);
  openSection(workspace, isOfWork ? (action.section as SubletSection) : 'to_sublet');
  openDeal(workspace, { openSubletId, openOfferId });
}

/** Loads offers and sublets anew, as an accepted offer is both. */
export async function reloadSublets(workspace: Workspace): Promise<void> {
  const [subletOffers, loaded] = await Promise.all([
    listSubletOffersForBusiness(workspace.me),
    listSubletsForBusiness(workspace.me),
  ]);
  subletDesk.change(workspace, { subletOffers });
  sublets.change(workspace, { sublets: loaded });
}

const isShown = (workspace: Workspace) => {
  const { workspaceMode, activeTab } = frame.of(workspace);
  return workspaceMode === 'business' && activeTab === 'sublet';
};

export const subletOffersLoader = loader({
  what: 'Sublet negotiation',
  inputs: (workspace) =>
    isShown(workspace) && [
      subletDesk.of(workspace).subletSection,
      newestNotice(subletNotices.of(workspace)),
    ],
  load(workspace) {
    tellOfSublets(workspace, '');
    settleSubletNotices(workspace);
    return reloadSublets(workspace);
  },
  take: () => {},
  failure: 'Unable to load Sublet negotiations.',
});

export const subletOfOffer = (
  all: readonly BrovikSublet[],
  offerId: string,
): BrovikSublet | undefined => all.find((sublet) => sublet.offerId === offerId);

export async function loadSubletRecords(workspace: Workspace, id: string): Promise<void> {
  const [progress, audit] = await Promise.all([
    listSubletProgress(id, 200),
    listSubletAuditForSublet(id, 400),
  ]);
  subletDesk.change(workspace, ({ records }) => ({
    records: { ...records, [id]: { progress, audit } },
  }));
}

/** Begins an offer of work on this order. */
export function pickOrderForSublet(workspace: Workspace, id: string): void {
  const order = orders.of(workspace).orders.find((each) => each.id === id);
  if (!order || ['cancelled', 'delivered'].includes(order.status)) {
    const message = 'Only active Orders can be selected for Sublet.';
    workspaceAlert(workspace, 'info', 'Order Not Eligible', message);
    return;
  }
  openSection(workspace, 'to_sublet');
  subletDesk.change(workspace, { parentOrderId: id });
  openTab(workspace, 'sublet');
}
