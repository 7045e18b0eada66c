/*
 * Publishes "online" or "away" for one account, driven by app phases, window focus and a
 * heartbeat. All of them go through publish, which stores the status and wakes the writer. The
 * writer reads the status only when it runs, so a burst of changes ends in the last one.
 */
import { type PresenceStatus, setPresenceStatus } from '@/areas/account/profiles/presenceRecords';
import { repeatable } from '@/base/async';
import { currentAppPhase, isInForeground, onAppPhaseChange } from '@/platform/app/appState';
import { onWindowFocusChange } from '@/platform/app/windowFocus';
import { useAppStore } from '@/store/appStore';

/**
 * Three beats fit into the 75 seconds after which contactPresence counts a phone as offline.
 */
export const PRESENCE_HEARTBEAT_MS = 20_000;

/** Publishes whether this phone is in use. Returns the function that ends it. */
export function startOwnPresence(ovUserId: string): () => void {
  let latest: PresenceStatus;
  // Checked when a write starts: a queued one does nothing after the end, but one under way is not
  // cancelled.
  let isAlive = true;

  /** During a write only the latest status is queued. */
  const publishLatest = repeatable(async () => {
    // During a call the call engine publishes the status.
    if (!isAlive || useAppStore.getState().callBusy) return;
    // Kept for the warning, as latest can change during the write.
    const status = latest;
    try {
      await setPresenceStatus(ovUserId, status);
    } catch (error) {
      // A failure doesn't reach the caller; in the foreground the next heartbeat publishes again.
      console.warn('[Presence] publish failed', status, error);
    }
  });

  function publish(status: PresenceStatus): void {
    latest = status;
    void publishLatest();
  }

  const publishPhase = () => publish(currentAppPhase() === 'active' ? 'online' : 'away');
  const ends = [
    onAppPhaseChange((phase) => {
      console.info('[Presence] app state', phase);
      publishPhase();
    }),
    onWindowFocusChange((isFocused) => {
      if (!isFocused) {
        console.info('[Presence] Android blur');
        publish('away');
      } else if (isInForeground()) publish('online');
    }),
  ];
  const heartbeat = setInterval(() => {
    // In the background nothing is repeated, so "away" is not overwritten by a beat.
    if (isInForeground()) publish('online');
  }, PRESENCE_HEARTBEAT_MS);
  publishPhase();

  return () => {
    isAlive = false;
    clearInterval(heartbeat);
    for (const end of ends) end();
  };
}
