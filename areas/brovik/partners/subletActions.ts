/*
 * Turns sublet notices into entries for the workspace's list of actions. Notices are first cut
 * down to one for each deal, then each is marked resolved if the server says so or if the loaded
 * records show that this business has acted since.
 */
import { linkedBusinesses } from '../clients/book/colleagues';
import type { BrovikSubletNotification } from '../records/work/sublets';
import type { ActionSource, Workspace } from '../workspace/workspace.types';
import { subletNotices } from './subletNotices';
import { sublets } from './sublets';

/** What came before about the same work has been overtaken. */
const newestOfEachDeal = (notices: readonly BrovikSubletNotification[]) => {
  // Keeping the first notice of each deal keeps the newest, because the slice holds them newest
  // first. One with neither offer nor relationship stands for itself.
  const newest = new Map<string, BrovikSubletNotification>();
  for (const notice of notices) {
    const deal = notice.offerId || notice.b2bRelationshipId || notice.id;
    if (!newest.has(deal)) newest.set(deal, notice);
  }
  return [...newest.values()];
};

/** Whether the business has answered, or taken the next step, since. */
function hasMovedOn(
  workspace: Workspace,
  { type, offerId, b2bRelationshipId, createdAt }: BrovikSubletNotification,
): boolean {
  // A handshake has no offer to compare, so its relationship leaving "pending" is the answer.
  if (type === 'sublet_partner_pending') {
    const { b2bRelationships } = linkedBusinesses.of(workspace);
    return b2bRelationships.some(
      ({ id, status }) => id === b2bRelationshipId && status !== 'pending',
    );
  }
  // A partner's own step doesn't count, only a later one by this business. A missing updatedAt
  // parses to NaN, which is never greater, so the notice stays open.
  return sublets
    .of(workspace)
    .sublets.some(
      (sublet) =>
        sublet.offerId === offerId &&
        sublet.lastStatusChangedByUid === workspace.me &&
        Date.parse(sublet.updatedAt ?? '') > createdAt,
    );
}

export const subletActions: ActionSource = (workspace) =>
  newestOfEachDeal(subletNotices.of(workspace).subletNotices).map((notice) => ({
    id: notice.id,
    type: notice.type,
    title: notice.title,
    message: notice.message,
    priority: notice.priority,
    createdAt: notice.createdAt,
    read: notice.read,
    isResolved: Boolean(notice.resolvedAt) || hasMovedOn(workspace, notice),
    actionTab: 'sublet',
    actionLabel: 'Open Sublet',
    sourceModule: 'Sublet',
    sourceId: notice.parentOrderId || null,
    opens: ['sublet_notice', notice.id],
  }));
