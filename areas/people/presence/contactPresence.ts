import type { RealtimeChannel } from '@supabase/supabase-js';
import { useCallback, useSyncExternalStore } from 'react';

import {
  denormalizePresence,
  getPresence,
  type PresenceRecord,
  type PresenceStatus,
} from '@/areas/account/profiles/presenceRecords';
import { fieldsOf } from '@/base/fields';
import { supabase } from '@/server/client';
import { leaveChannel } from '@/server/leaveChannel';
import { useAppStore } from '@/store/appStore';
import { findExistingPeople } from '../contacts/contactIdentity';
import { getRelationshipPolicy } from '../relationships/relationshipService';

export type PresenceLifecycle =
  | 'counterpart_deleted'
  | 'disconnected'
  | 'terminated'
  | 'temporarily_unavailable'
  | 'not_connected'
  | 'relationship_unavailable';

/** What a screen may show of another person. */
export interface ContactPresence extends Partial<PresenceRecord> {
  ovUserId: string;
  uid: string;
  status: string;
  /** Why there is nothing to see, where the relationship says so. */
  lifecycleStatus?: PresenceLifecycle;
  relationshipReason?: string;
  /** The last sign of life is too old to be believed. */
  stalePresence?: boolean;
}

/** After this time without news a phone is taken to be off. */
export const PRESENCE_STALE_MS = 75_000;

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

/** The presence as it is to be believed now. */
export function normalizedContactPresence(
  presence: ContactPresence | null,
  now = Date.now(),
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
  stop: () => void;
}

/** One for each person, however many places show the presence. */
const watches = new Map<string, Watch>();

/** Calls back when the presence has changed. Returns the function that ends this. */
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
  };
}

/** Null while nothing is known, and for someone who isn't watched. */
export const currentContactPresence = (peerId: string): ContactPresence | null =>
  watches.get(peerId)?.current ?? null;

function startWatch(peerId: string): Watch {
  let record: ContactPresence | null = null;
  const neverSeen: ContactPresence = { ovUserId: peerId, uid: peerId, status: 'offline' };
  let isAlive = true;
  let isGated = false;
  let rowsHeard = 0;

  const watch: Watch = { current: null, listeners: new Set(), stop };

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
    const gate = await findGate(peerId);
    if (!isAlive) return;
    isGated = gate !== null;
    const heardBefore = rowsHeard;
    // A row that can't be read counts as none; the next load tries again.
    const row = gate ?? (await getPresence(peerId).catch(() => null));
    // What was heard meanwhile is newer.
    if (rowsHeard === heardBefore) show(row ?? neverSeen);
  }

  const channel = watchRow(peerId, (row) => {
    rowsHeard += 1;
    if (!isGated) show(row);
  });
  const reload = setInterval(load, reloadPeriod);
  const clock = setInterval(judge, clockPeriod);
  const endAccountWatch = useAppStore.subscribe((state, before) => {
    if (state.user?.ovUserId === before.user?.ovUserId) return;
    // What one account may see is not for the next.
    show(null);
    void load();
  });

  function stop(): void {
    isAlive = false;
    clearInterval(reload);
    clearInterval(clock);
    endAccountWatch();
    leaveChannel(channel);
  }

  watches.set(peerId, watch);
  void load();
  return watch;
}

function watchRow(peerId: string, onRow: (row: ContactPresence) => void): RealtimeChannel {
  const name = `presence_${peerId}_${Date.now()}_${Math.random().toString(36).slice(2)}`;
  const changes = { event: '*', schema: 'public', table: 'ov_presence' } as const;
  return supabase
    .channel(name)
    .on('postgres_changes', { ...changes, filter: `user_id=eq.${peerId}` }, ({ new: row }) => {
      if ('user_id' in row) onRow(denormalizePresence(fieldsOf(row)));
    })
    .subscribe();
}

/** What stands for the presence of someone who can't be seen. A server that doesn't answer hides nobody. */
async function findGate(peerId: string): Promise<ContactPresence | null> {
  const policy = await getRelationshipPolicy(peerId, 'presence').catch(() => null);
  if (policy?.ok && !policy.allowed) {
    const relationshipReason = policy.reason || 'relationship_unavailable';
    const lifecycleStatus = lifecycleByReason[relationshipReason] ?? 'relationship_unavailable';
    return { ...gone(peerId, lifecycleStatus), relationshipReason };
  }
  const owner = useAppStore.getState().user?.ovUserId ?? '';
  const people = await findExistingPeople(owner, [peerId]).catch(() => null);
  return people && !people.has(peerId) ? gone(peerId, 'counterpart_deleted') : null;
}

const gone = (ovUserId: string, lifecycleStatus: PresenceLifecycle): ContactPresence => ({
  ovUserId,
  uid: ovUserId,
  status: lifecycleStatus === 'counterpart_deleted' ? 'no_longer_on_orvanta' : 'offline',
  lifecycleStatus,
});

/** The presence of a person, followed while the component is shown; null while nothing is known. */
export function useContactPresence(peerId: string): ContactPresence | null {
  const subscribe = useCallback(
    (listener: () => void) => watchContactPresence(peerId, listener),
    [peerId],
  );
  return useSyncExternalStore(subscribe, () => currentContactPresence(peerId));
}
