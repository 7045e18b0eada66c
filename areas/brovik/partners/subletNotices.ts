import {
  markSubletNotificationRead,
  resolveSubletNotification,
} from '@/contract/tailoringPartners';
import { runProcedure } from '@/server/runProcedure';
import {
  type BrovikSubletNotification,
  listSubletNotificationsForBusiness,
} from '../records/work/sublets';
import { isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

interface SubletNotices {
  /** The newest first. */
  subletNotices: BrovikSubletNotification[];
}

/** What partners have done, and the business may have to answer. */
export const subletNotices = slice<SubletNotices>('subletNotices', () => ({ subletNotices: [] }));

export const subletNoticesLoader = loader({
  what: 'Sublet notifications',
  inputs: (workspace) => isBusiness(workspace) && [],
  load: ({ me }) => listSubletNotificationsForBusiness(me),
  take: (workspace, loaded) => subletNotices.change(workspace, { subletNotices: loaded }),
  watch: ({ me }) => ({ brovik_sublet_notifications: `recipient_business_uid=eq.${me}` }),
  every: 15_000,
});

/** Changes with whatever a partner does, as the server gives notice of all of it. */
export const newestNotice = ({ subletNotices: [newest] }: SubletNotices): string =>
  newest?.id ?? '';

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
