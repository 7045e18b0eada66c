import {
  markSubletNotificationRead,
  resolveSubletNotification,
} from '@/contract/tailoringPartners';
import { runProcedure } from '@/server/runProcedure';
import {
  type BrovikSubletNotification,
  listSubletNotificationsForBusiness,
} from '../records/work/sublets';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { ActionSource, Workspace } from '../workspace/workspace.types';

interface SubletNotices {
  /** The newest first. */
  subletNotices: BrovikSubletNotification[];
}

/** What partners have done, and the business may have to answer. */
export const subletNotices = slice<SubletNotices>('subletNotices', () => ({ subletNotices: [] }));

export const subletNoticesLoader = loader({
  what: 'Sublet notifications',
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
  load: ({ me }) => listSubletNotificationsForBusiness(me),
  take: (workspace, loaded) => subletNotices.change(workspace, { subletNotices: loaded }),
  watch: ({ me }) => ({ brovik_sublet_notifications: `recipient_business_uid=eq.${me}` }),
  every: 15_000,
});

/** Changes with whatever a partner does, as the server gives notice of all of it. */
export const newestNotice = ({ subletNotices: [newest] }: SubletNotices): string =>
  newest?.id ?? '';

/** What came before about the same work has been overtaken. */
const newestOfEachDeal = (notices: readonly BrovikSubletNotification[]) => {
  const newest = new Map<string, BrovikSubletNotification>();
  for (const notice of notices) {
    const deal = notice.offerId || notice.b2bRelationshipId || notice.id;
    if (!newest.has(deal)) newest.set(deal, notice);
  }
  return [...newest.values()];
};

export const subletActions: ActionSource = (workspace) =>
  newestOfEachDeal(subletNotices.of(workspace).subletNotices).map((notice) => ({
    id: notice.id,
    type: notice.type,
    title: notice.title,
    message: notice.message,
    priority: notice.priority,
    createdAt: notice.createdAt,
    read: notice.read,
    isResolved: Boolean(notice.resolvedAt),
    actionTab: 'sublet',
    actionLabel: 'Open Sublet',
    sourceModule: 'Sublet',
    sourceId: notice.parentOrderId || null,
    opens: ['sublet_notice', notice.id],
  }));

const mark = (procedure: typeof markSubletNotificationRead, id: string, me: string) =>
  runProcedure(procedure, { p_notification_id: id, p_business_uid: me }).catch((error) =>
    console.warn('[BrovikManagerNative] sublet notice not marked', error),
  );

/** Tells the business's other phones what this one has done about a notice. */
export function markSubletNotice(workspace: Workspace, id: string, isResolved: boolean): void {
  const notice = subletNotices.of(workspace).subletNotices.find((each) => each.id === id);
  if (!notice || (notice.read && !isResolved)) return;
  void mark(isResolved ? resolveSubletNotification : markSubletNotificationRead, id, workspace.me);
}

/** Whoever opens the Sublet tab has seen them. */
export function settleSubletNotices(workspace: Workspace): void {
  const { me } = workspace;
  const all = subletNotices.of(workspace).subletNotices;
  const unread = all.filter(({ read }) => !read);
  if (!unread.length) return;
  subletNotices.change(workspace, {
    subletNotices: all.map((notice) => ({ ...notice, read: true })),
  });
  for (const { id } of unread) void mark(markSubletNotificationRead, id, me);
}
