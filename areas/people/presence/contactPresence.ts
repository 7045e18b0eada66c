import { useCallback, useSyncExternalStore } from 'react';

import {
  denormalizePresence,
  getPresence,
  type PresenceRecord,
  type PresenceStatus,
} from '@/areas/account/profiles/presenceRecords';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { push } from '@/platform/notifications/push';
import { serverNow } from '@/server/clock';
import { pushType } from '@/server/pushFields';
import { watchRows } from '@/server/watchRows';
import { useAppStore } from '@/store/appStore';
import { findExistingPeople } from '../contacts/contactIdentity';
import { getRelationshipPolicy } from '../relationships/relationshipService';

type PresenceLifecycle =
  | 'counterpart_deleted'
  | 'disconnected'
  | 'terminated'
  | 'temporarily_unavailable'
  | 'not_connected'
  | 'relationship_unavailable';

export interface ContactPresence extends Partial<PresenceRecord> {
  ovUserId: string;
  uid: string;
  status: string;
  /** Set where the relationship hides the presence. */
  lifecycleStatus?: PresenceLifecycle;
  relationshipReason?: string;
  /** The last update is too old: the phone counts as offline. */
  stalePresence?: boolean;
}

/** Without an update for this long, a phone counts as offline. */
export const PRESENCE_STALE_MS = 75_000;

const relationshipNews = /^(relationship_|contact_request_accepted|counterpart_)/;

const reloadPeriod = 30_000;
const clockPeriod = 5_000;

const activeStatuses = new Set<string>([
  'online',
  'ringing',
  'calling',
  'connecting',
  'busy',
  'in_audio_call',
  'in_video_call',
] satisfies PresenceStatus[]);

const lifecycleByReason: Record<string, PresenceLifecycle> = {
  counterpart_no_longer_on_orvanta: 'counterpart_deleted',
  relationship_disconnected: 'disconnected',
  relationship_terminated: 'terminated',
  temporarily_unavailable: 'temporarily_unavailable',
  no_active_relationship: 'not_connected',
};

export const isActivePresence = (presence: ContactPresence | null): boolean =>
  activeStatuses.has((presence?.status ?? 'offline').toLowerCase());

const partedLabels: Partial<Record<PresenceLifecycle, string>> = {
  disconnected: 'Disconnected',
  terminated: 'Terminated',
  // A backup can bring contacts with whom this account has never been connected.
  not_connected: 'Not connected',
  counterpart_deleted: 'No longer on Orvanta',
};

/** What to say of people who are not connected, by the server. "" if they are, and while that is unknown. */
export const partedLabel = (presence: ContactPresence | null): string =>
  (presence?.lifecycleStatus && partedLabels[presence.lifecycleStatus]) ?? '';

/** Turns an outdated "online" into "offline". */
export function normalizedContactPresence(
  presence: ContactPresence | null,
  now = serverNow(),
): ContactPresence | null {
  if (!presence || !isActivePresence(presence)) return presence;
  const age = now - Date.parse(presence.updated_at ?? presence.lastSeenAt ?? '');
  return age <= PRESENCE_STALE_MS
    ? presence
    : { ...presence, status: 'offline', stalePresence: true };
}

interface Watch {
  current: ContactPresence | null;
  listeners: Set<() => void>;
  load: () => Promise<void>;
  judge: () => void;
  stop: () => void;
}

/** One per person, shared by all components. */
const watches = new Map<string, Watch>();

/** All at the same time, so that they share their requests. */
function startClock(): () => void {
  const each = (step: 'load' | 'judge') => () => {
    for (const watch of watches.values()) void watch[step]();
  };
  const ends = [
    // Another relationship may hide the presence, or show it.
    push.onMessage(({ data }) => {
      if (relationshipNews.test(pushType(data))) each('load')();
    }),
    repeatInForeground(each('load'), reloadPeriod),
    repeatInForeground(each('judge'), clockPeriod),
  ];
  return () => {
    for (const end of ends) end();
  };
}

let stopClock = () => {};

/** Returns the function that ends the subscription. */
export function watchContactPresence(peerId: string, listener: () => void): () => void {
  if (!peerId) return () => {};
  const watch = watches.get(peerId) ?? startWatch(peerId);
  const own = () => listener();
  watch.listeners.add(own);
  return () => {
    watch.listeners.delete(own);
    if (watch.listeners.size || watches.get(peerId) !== watch) return;
    watches.delete(peerId);
    watch.stop();
    if (!watches.size) stopClock();
  };
}

/** Null while unknown or not watched. */
export const currentContactPresence = (peerId: string): ContactPresence | null =>
  watches.get(peerId)?.current ?? null;

function startWatch(peerId: string): Watch {
  let record: ContactPresence | null = null;
  const neverSeen: ContactPresence = { ovUserId: peerId, uid: peerId, status: 'offline' };
  let isAlive = true;
  let isGated = false;
  let rowsHeard = 0;

  const watch: Watch = { current: null, listeners: new Set(), load, judge, stop };

  function judge(): void {
    const next = normalizedContactPresence(record);
    const isSame = next?.stalePresence
      ? watch.current?.stalePresence === true && watch.current.updated_at === next.updated_at
      : next === watch.current;
    if (isSame) return;
    watch.current = next;
    for (const listener of watch.listeners) listener();
  }

  function show(next: ContactPresence | null): void {
    if (!isAlive) return;
    record = next;
    judge();
  }

  async function load(): Promise<void> {
    const heardBefore = rowsHeard;
    // At the same moment as for others in view, who share the request. On failure the next load tries
    // again.
    const [gate, row] = await Promise.all([
      findGate(peerId),
      getPresence(peerId).catch(() => null),
    ]);
    if (!isAlive) return;
    isGated = gate !== null;
    // A row from the change feed is newer than this one.
    if (gate || rowsHeard === heardBefore) show(gate ?? row ?? neverSeen);
  }

  const ends = [
    watchRows({
      name: `presence_${peerId}`,
      tables: { ov_presence: `user_id=eq.${peerId}` },
      onChange(_event, row) {
        if (!('user_id' in row)) return;
        rowsHeard += 1;
        if (!isGated) show(denormalizePresence(row));
      },
    }),
    useAppStore.subscribe((state, before) => {
      if (state.user?.ovUserId === before.user?.ovUserId) return;
      // Another account may not be allowed to see it.
      show(null);
      void load();
    }),
  ];

  function stop(): void {
    isAlive = false;
    for (const end of ends) end();
  }

  if (!watches.size) stopClock = startClock();
  watches.set(peerId, watch);
  void load();
  return watch;
}

/**
 * The presence to show where the relationship hides the real one; null otherwise, and when the
 * server doesn't answer.
 */
async function findGate(peerId: string): Promise<ContactPresence | null> {
  const owner = useAppStore.getState().user?.ovUserId ?? '';
  const [policy, people] = await Promise.all([
    getRelationshipPolicy(peerId, 'presence').catch(() => null),
    findExistingPeople(owner, [peerId]).catch(() => null),
  ]);
  if (policy?.ok && !policy.allowed) {
    const relationshipReason = policy.reason || 'relationship_unavailable';
    const lifecycleStatus = lifecycleByReason[relationshipReason] ?? 'relationship_unavailable';
    return { ...gone(peerId, lifecycleStatus), relationshipReason };
  }
  return people && !people.has(peerId) ? gone(peerId, 'counterpart_deleted') : null;
}

const gone = (ovUserId: string, lifecycleStatus: PresenceLifecycle): ContactPresence => ({
  ovUserId,
  uid: ovUserId,
  status: lifecycleStatus === 'counterpart_deleted' ? 'no_longer_on_orvanta' : 'offline',
  lifecycleStatus,
});

/** Follows a person's presence while the component is mounted; null while unknown. */
export function useContactPresence(peerId: string): ContactPresence | null {
  const subscribe = useCallback(
    (listener: () => void) => watchContactPresence(peerId, listener),
    [peerId],
  );
  return useSyncExternalStore(subscribe, () => currentContactPresence(peerId));
}
