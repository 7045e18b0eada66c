/*
 * Passes news of a changed profile picture between phones over one realtime channel per person.
 * Watchers and broadcasts share that channel through a map that counts its users: enter opens or
 * joins it, leave counts down and closes it at zero. Each enter therefore needs exactly one leave.
 * A broadcast holds the channel just as long as it needs to join and send.
 */
import { supabase } from '@/server/client';
import { type KeptChannel, keepChannel } from '@/server/keepChannel';

interface AvatarChange {
  avatar: string;
  updatedAt?: number;
}

type Listener = (change: AvatarChange) => void;

interface SharedChannel {
  channel: KeptChannel;
  listeners: Set<Listener>;
  /** Resolves when the channel is joined; stays pending if it can't be. */
  joined: Promise<void>;
  /**
   * Subscriptions plus broadcasts under way, so it can be higher than the number of listeners.
   */
  users: number;
}

const event = 'avatar_changed';
const joinDeadline = 2500;

/**
 * One shared channel per person, as the client library allows only one of each name. The last user
 * closes it.
 */
const channels = new Map<string, SharedChannel>();

function enter(userId: string): SharedChannel {
  const known = channels.get(userId);
  if (known) {
    known.users += 1;
    return known;
  }
  const listeners = new Set<Listener>();
  // With ack, send waits for the server's answer, so its outcome means something. With self off, a
  // phone doesn't receive its own broadcast.
  const config = { broadcast: { ack: true, self: false } };
  const create = () =>
    supabase
      .channel(`profile-avatar:${userId}`, { config })
      .on('broadcast', { event }, ({ payload }) => {
        if (String(payload?.userId) !== userId) return;
        // A missing or unreadable time becomes undefined, and so does 0: Number('abc') is NaN,
        // which is falsy.
        const change = {
          avatar: String(payload.avatar ?? ''),
          updatedAt: Number(payload.updatedAt) || undefined,
        };
        for (const listener of listeners) listener(change);
      });
  // A promise runs its function at once, so the real resolver is in place before keepChannel can
  // report anything.
  let setJoined = () => {};
  const joined = new Promise<void>((resolve) => {
    setJoined = resolve;
  });
  const channel = keepChannel(create, (isJoined) => {
    if (isJoined) setJoined();
    else console.warn('[UserProfile] avatar realtime channel unavailable', userId);
  });
  const shared = { channel, listeners, joined, users: 1 };
  channels.set(userId, shared);
  return shared;
}

function leave(userId: string, shared: SharedChannel): void {
  shared.users -= 1;
  if (shared.users > 0) return;
  // Removed from the map first, so that the next enter opens a new channel and doesn't get the one
  // being closed.
  channels.delete(userId);
  shared.channel.leave();
}

/** Returns the function that ends the subscription. */
export function watchAvatar(userId: string, listener: Listener): () => void {
  const shared = enter(userId);
  // A new function for each subscription. If the same listener were added twice as it is, the set
  // would keep one entry for two counted users, and the channel would never close.
  const own: Listener = (change) => listener(change);
  shared.listeners.add(own);
  return () => {
    // Deleting succeeds once, so calling the returned function again doesn't count down twice.
    if (shared.listeners.delete(own)) leave(userId, shared);
  };
}

/**
 * Tells other phones about a new picture. Never fails: those that miss it load the picture later.
 */
export async function broadcastProfileAvatarChanged(id: string, avatar: string): Promise<void> {
  const userId = id.trim();
  if (!userId) return;
  const shared = enter(userId);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isLate = new Promise<boolean>((resolve) => {
    timer = setTimeout(() => resolve(true), joinDeadline);
  });
  try {
    // Whichever comes first decides: joining gives false and goes on, 2.5 seconds without it give
    // true and end the attempt without a warning. The finally block runs in both cases.
    if (await Promise.race([shared.joined.then(() => false), isLate])) return;
    const payload = { userId, avatar, updatedAt: Date.now() };
    const outcome = await shared.channel.current().send({ type: 'broadcast', event, payload });
    // send reports a refusal or a timeout as its result, so it is turned into an error to reach
    // the warning below.
    if (outcome !== 'ok') throw new Error(outcome);
  } catch (error) {
    console.warn('[UserProfile] realtime avatar broadcast failed', error);
  } finally {
    clearTimeout(timer);
    leave(userId, shared);
  }
}
