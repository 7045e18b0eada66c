import { getMyHistoryTransfers, listHistoryTransfersForSource } from '@/areas/groups/groupService';
import { provideHistory, receiveHistory } from '@/areas/groups/handover/handOver';
import { refreshMembershipState } from '@/areas/groups/info/membership';
import { singleFlight } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import type { ChatState } from '../chat.types';
import { mayParticipate } from '../status';
import type { ChatJob } from './runJobs';

/** In milliseconds. */
const checkInterval = 5000;
const decisionInterval = 12_000;

const needsSource = ({ status }: { status: string }) =>
  status === 'pending_source' || status === 'awaiting_upload';

const hasEnded = ({ status }: { status: string }) =>
  ['consumed', 'expired', 'unavailable'].includes(status);

/** Checks again and again while a transfer is expected; `loadGroupInfo` notices new ones. */
const transferJob = (
  isExpected: (now: ChatState) => boolean,
  check: (...given: Parameters<ChatJob['start']>) => Promise<void>,
): ChatJob => ({
  inputs: (chat, now, online) =>
    chat.isGroup && online && mayParticipate(chat, now) && isExpected(now) && [],
  start(chat, isCurrent) {
    // Offline, the next check tries again.
    const run = singleFlight(() => check(chat, isCurrent).catch(() => {}));
    void run();
    return repeatInForeground(run, checkInterval);
  },
});

/** Sends newcomers the earlier messages that they were granted. */
export const historySupply = transferJob(
  (now) => now.sourceHistoryTransfers.some(needsSource),
  async (chat, isCurrent) => {
    const sourceHistoryTransfers = await listHistoryTransfersForSource(chat.conversationId);
    if (!isCurrent()) return;
    chat.store.setState({ sourceHistoryTransfers });
    for (const waiting of sourceHistoryTransfers.filter(needsSource)) {
      if (isCurrent()) await provideHistory(chat, waiting, true);
    }
  },
);

/** Takes the earlier messages that others have sent to this person. */
export const historyReceipt = transferJob(
  (now) => now.myHistoryTransfers.some((one) => !hasEnded(one)),
  async (chat, isCurrent) => {
    const myHistoryTransfers = await getMyHistoryTransfers(chat.conversationId);
    if (!isCurrent()) return;
    chat.store.setState({ myHistoryTransfers });
    const ready = myHistoryTransfers.find(({ status }) => status === 'ready');
    if (ready) await receiveHistory(chat, ready);
  },
);

/** The change feed tells of the decision as well, but may miss it. */
export const historyDecision: ChatJob = {
  inputs: (chat, now, online) =>
    chat.isGroup &&
    online &&
    mayParticipate(chat, now) &&
    now.membershipState?.latest_history_request?.status === 'pending' &&
    [],
  start: (chat) => repeatInForeground(() => void refreshMembershipState(chat), decisionInterval),
};
