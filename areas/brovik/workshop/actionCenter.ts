/*
 * Collects what needs the business from the action sources of the workspace's rooms, and keeps
 * what the person has done about it. The notices source turns received and own notices into items;
 * buildActionCenterItems joins them with those of the other sources, adds a status and sorts them.
 * actionItemsOf caches that list by the store's state. setActionItemLifecycle stores a status with
 * the version of the item it was given for, so a later version is new again. openActionItem stores
 * 'actioned' first and then goes to the item's tab, order or target.
 */
import { isSame } from '@/base/fields';
import {
  businessHandshakes,
  pendingHandshakesLoader,
} from '../clients/handshakes/businessHandshakes';
import { openJob } from '../orders/beginJob';
import { orderOf } from '../orders/orders';
import { markSubletNotice } from '../partners/subletNotices';
import { markCaseEvent } from '../proof/caseEvents';
import { type BrovikNotice, listReceivedNotices, markNoticeRead } from '../records/people/notices';
import { incomingRequestOf, incomingRequestsLoader } from '../requests/jobRequests';
import { isOpenRequest } from '../requests/stages';
import type { BrovikActionItem } from '../workspace/actionItems';
import { openTab } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { targetOf } from '../workspace/noticeTargets';
import { showTarget } from '../workspace/pendingTargets';
import { slice } from '../workspace/slices';
import type { BrovikTabKey } from '../workspace/tabs';
import { notifications } from '../workspace/telling/notifications';
import type { ActionSource, Workspace } from '../workspace/workspace.types';
import { isForClients } from './clientNotices';

/**
 * Opening an item makes it 'actioned'. 'resolved' is either stored here or follows from the item's
 * own isResolved, without anything being stored.
 */
type ActionStatus = 'new' | 'seen' | 'actioned' | 'resolved';

/**
 * What is stored for one item id. It outlives changes of the item, and the version decides whether
 * it still applies.
 */
interface Lifecycle {
  status: ActionStatus;
  /** In milliseconds, like the others. */
  updatedAt: number;
  /**
   * The first time it was more than new; later changes keep it.
   */
  seenAt?: number;
  /**
   * This and resolvedAt hold the latest time of their status and stay when another status follows.
   */
  actionedAt?: number;
  resolvedAt?: number;
  /** Which version of the item the person has seen or dealt with. */
  version?: string;
}

export interface ListedActionItem extends BrovikActionItem {
  lifecycleStatus: ActionStatus;
}

/** What needs the business, and what the person has done about it. */
export const actionCenter = slice(
  'actionCenter',
  () => ({
    /** What others have told the person, as a business or as a client. */
    receivedNotices: [] as BrovikNotice[],
    /** By the item's id. */
    actionCenterLifecycle: {} as Record<string, Lifecycle>,
  }),
  ['receivedNotices', 'actionCenterLifecycle'],
);

export const noticesLoader = loader({
  what: 'notices',
  // Nothing but the person decides which notices are loaded.
  inputs: () => [],
  load: ({ me }) => listReceivedNotices(me),
  take: (workspace, receivedNotices) => actionCenter.change(workspace, { receivedNotices }),
  // Narrows the watched rows to those that this person owns.
  watch: ({ me }) => ({ items: `owner_id=eq.${me}` }),
});

/** Where a notice leads, by its type. The first rule that fits counts; null leaves it out. */
const routes: readonly [
  RegExp,
  Pick<BrovikActionItem, 'actionTab' | 'actionLabel' | 'sourceModule'> | null,
][] = [
  [/^sublet_/, { actionTab: 'sublet', actionLabel: 'Open Sublet', sourceModule: 'Sublet' }],
  [
    /^cofra_payment_(received|released)$/,
    { actionTab: 'funds', actionLabel: 'Open Funds', sourceModule: 'Funds' },
  ],
  [/stock|inventory/, null],
  [
    /invoice|payment/,
    { actionTab: 'invoices', actionLabel: 'Open Invoices', sourceModule: 'Invoices' },
  ],
  [
    /order|fitting|delivery/,
    { actionTab: 'businessOrders', actionLabel: 'Open Order', sourceModule: 'Orders' },
  ],
  [/^/, { actionTab: 'dashboard', actionLabel: 'Open Home', sourceModule: 'Brovik Manager' }],
];

/** Whether the business has given the answer that the notice asks for, perhaps elsewhere, or has deleted the request. */
function isAnswered(workspace: Workspace, target: string, id: string): boolean {
  // A request that is still listed tells by its stage. A missing one counts as deleted only after
  // a load; before that, an empty list would resolve every such notice.
  if (target === 'business_incoming_orders') {
    const request = incomingRequestOf(workspace, id);
    return request ? !isOpenRequest(request) : incomingRequestsLoader.hasLoaded(workspace);
  }
  // The handshake list holds only pending ones, so once it has loaded, absence means answered.
  // Notices with other targets can't be judged here and stay open.
  if (target !== 'business_pending_handshakes' || !pendingHandshakesLoader.hasLoaded(workspace))
    return false;
  const { pendingClientHandshakes: pending } = businessHandshakes.of(workspace);
  return !pending.some((handshake) => handshake.id === id);
}

/** What the client has said to the terms since, as the push tells it. It is new again. */
const answers: Readonly<Record<string, readonly [title: string, message: string]>> = {
  client_countered: ['Counter Offer', 'sent a counter offer.'],
  client_approved: ['Terms Approved', 'approved your terms.'],
};

/**
 * Gives the fields that replace those of the notice, or none while the client hasn't answered.
 */
function answerTo(workspace: Workspace, requestId: string): Partial<BrovikActionItem> {
  const request = incomingRequestOf(workspace, requestId);
  const answer = answers[request?.negotiationStatus ?? ''];
  if (!request || !answer) return {};
  const [title, message] = answer;
  // The proposal number makes a second counter offer differ from the first: 'Counter Offer 2'
  // dealt with doesn't cover 'Counter Offer 4'. Setting read to false matters too, since a read
  // notice would otherwise come back as 'seen'.
  return {
    title,
    message: `${request.clientName || 'A client'} ${message}`,
    version: `${title} ${request.proposalVersion}`,
    read: false,
  };
}

/** Only what the business has noted itself names a client. */
type ShownNotice = BrovikNotice & Pick<BrovikActionItem, 'clientName' | 'clientPhone'>;

/**
 * Builds the item in layers, where later ones win: the notice, then the client's answer, then the
 * route. Null leaves the notice out.
 */
function itemOf(workspace: Workspace, notice: ShownNotice): BrovikActionItem | null {
  const { id, type, title, message, sourceId, priority, createdAt, read } = notice;
  // 'cofra_payment_received' also fits the later payment rule, but find stops at Funds. The last
  // rule fits any type, so only the stock rule gives null.
  const route = routes.find(([types]) => types.test(type))?.[1];
  if (!route) return null;
  const [target, record] = targetOf(type);
  // A target needs both a kind and an id; without either the item opens just its tab.
  const hasRecord = record !== '' && sourceId !== '';
  return {
    ...{ id, type, title, message, priority, createdAt, read },
    clientName: notice.clientName,
    clientPhone: notice.clientPhone,
    sourceId: sourceId || null,
    ...(hasRecord && {
      opens: [target, sourceId] as const,
      isResolved: isAnswered(workspace, target, sourceId),
      ...(target === 'business_incoming_orders' && answerTo(workspace, sourceId)),
    }),
    ...route,
    // The record covers it.
    ...(hasRecord && route.actionTab === 'dashboard' && { actionLabel: 'Open' }),
  };
}

/** What others have told the business, and what the workspace has noted for it alone. */
export const notices: ActionSource = (workspace) => {
  // A note without a client is for the business. One with a client stays only if that client is
  // this person.
  const own = notifications
    .of(workspace)
    .notificationCenter.filter(({ clientUid }) => !clientUid || clientUid === workspace.me)
    // The business has done it itself, and has its own reminders.
    .filter(({ type }) => !['order_ready', 'order_cancelled', 'order_reopened'].includes(type));
  const received = actionCenter
    .of(workspace)
    .receivedNotices.filter((notice) => !isForClients(notice));
  // Received ones go first, so they win over an own note with the same id.
  return [...received, ...own].flatMap((notice) => itemOf(workspace, notice) ?? []);
};

/**
 * Priorities not named here, such as 'normal', rank as 1, between high and low.
 */
const levels: Readonly<Record<string, number>> = { urgent: 0, high: 0, low: 2 };
const levelOf = ({ priority }: BrovikActionItem) => levels[priority.toLowerCase()] ?? 1;

export const isUrgent = (item: BrovikActionItem): boolean => levelOf(item) === 0;

/**
 * The record's own state outranks what is stored. A stored status counts only for the same
 * version; items without a version match as undefined on both sides.
 */
function statusOf(item: BrovikActionItem, known: Lifecycle | undefined): ActionStatus {
  if (item.isResolved) return 'resolved';
  if (known && known.version === item.version) return known.status;
  return item.read ? 'seen' : 'new';
}

function buildActionCenterItems(workspace: Workspace): ListedActionItem[] {
  const { actionCenterLifecycle: known } = actionCenter.of(workspace);
  // The array is a fresh one, so reversing it in place below changes no source's list.
  const all = workspace.rooms
    .flatMap(({ actionSources = [] }) => actionSources)
    .flatMap((source) => source(workspace));
  // Of items with the same id, the first one stays.
  const items = new Map(all.reverse().map((item) => [item.id, item]));
  // A Map keeps a key's first place but its last value. From a1, b, a2 with the same id for both
  // a's, this gives b, a1: the content of the first, at the place of the last. The place only
  // matters between items that sort as equal.
  return [...items.values()]
    .reverse()
    .map((item) => ({ ...item, lifecycleStatus: statusOf(item, known[item.id]) }))
    .sort((one, other) => {
      // Two infinite times would give NaN when subtracted, which is no order; equal times give 0
      // and keep their places.
      const isSameTime = one.createdAt === other.createdAt;
      return levelOf(one) - levelOf(other) || (isSameTime ? 0 : other.createdAt - one.createdAt);
    });
}

/**
 * Held weakly by workspace, so the cache doesn't keep a closed one in memory.
 */
const built = new WeakMap<Workspace, { states: object; items: readonly ListedActionItem[] }>();

/** The most urgent first. The list stays the same one until something in it changes. */
export function actionItemsOf(workspace: Workspace): readonly ListedActionItem[] {
  const states = workspace.store.getState();
  const before = built.get(workspace);
  // The same state object answers without asking any source. What a source reads outside the
  // store, such as the clock, shows only after the store's next change.
  if (before?.states === states) return before.items;
  const now = buildActionCenterItems(workspace);
  const items = before && isSame(before.items, now) ? before.items : now;
  // Stores the new state even if the old list is kept, so the next call is answered at once.
  built.set(workspace, { states, items });
  return items;
}

/**
 * Tells the service only about received notices that are still unread. A failure is logged and the
 * stored status stays as it is.
 */
function markRead(workspace: Workspace, id: string, readAt: number): void {
  const { receivedNotices } = actionCenter.of(workspace);
  if (!receivedNotices.some((notice) => notice.id === id && !notice.read)) return;
  markNoticeRead(id, readAt).catch((error) =>
    console.warn('[BrovikManagerNative] Action Center read sync failed', error),
  );
}

export function setActionItemLifecycle(
  workspace: Workspace,
  id: string,
  status: ActionStatus,
): void {
  const now = Date.now();
  // Taken from the list as it is now, so the status is tied to what the person saw. An id that
  // isn't listed is stored without a version.
  const version = actionItemsOf(workspace).find((item) => item.id === id)?.version;
  // Seen at 100 and opened at 250 gives seenAt 100, actionedAt 250 and updatedAt 250, because
  // earlier times are spread in first.
  actionCenter.change(workspace, ({ actionCenterLifecycle: known }) => ({
    actionCenterLifecycle: {
      ...known,
      [id]: {
        ...known[id],
        status,
        version,
        updatedAt: now,
        ...(status !== 'new' && { seenAt: known[id]?.seenAt ?? now }),
        ...(status === 'actioned' && { actionedAt: now }),
        ...(status === 'resolved' && { resolvedAt: now }),
      },
    },
  }));
  // Going back to new stays on the phone; nothing is marked as unread elsewhere.
  if (status === 'new') return;
  markRead(workspace, id, now);
  // The flag is true for 'actioned' and 'resolved' here, but for 'resolved' alone in the next
  // call.
  markCaseEvent(workspace, id, status !== 'seen');
  markSubletNotice(workspace, id, status === 'resolved');
}

/** Goes to where the work is done. */
export function openActionItem(workspace: Workspace, item: BrovikActionItem): void {
  setActionItemLifecycle(workspace, item.id, 'actioned');
  const activeTab: BrovikTabKey = item.actionTab ?? 'dashboard';
  // An order that is gone leaves just the tab open.
  const order = activeTab === 'businessOrders' && orderOf(workspace, item.sourceId ?? '');
  openTab(workspace, activeTab);
  if (order) openJob(workspace, order);
  if (item.opens) showTarget(workspace, ...item.opens);
}
