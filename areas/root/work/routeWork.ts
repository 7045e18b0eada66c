import { type Href, router } from 'expo-router';

import type { AppNow, WorkItem } from '@/areas/account/work/workItem';
import { openWhenOnline } from '@/areas/notifications/openWhenOnline';
import { clearBcgResumeIntent, getBcgResumeIntent } from '@/navigation/cardResume';
import { noteChatsRoute } from '@/navigation/chatsRoute';
import { inbox } from '@/navigation/inbox';
import { readLastRoute, rememberLastRoute } from '@/navigation/lastRoute';
import { HOME_PATH } from '@/navigation/routePath';
import { writeHomeAddress } from '@/platform/links/homeAddress';
import { isOnlineRoute } from '../onlineRoutes';

const signInPath = '/auth';
const cardPath = '/bcg';

const goTo = (href: string) => router.replace(href as Href);

export const inboxClearing: WorkItem = {
  inputs: (now) => now.userId !== '' && [now.userId],
  start: () => inbox.clear,
};

/** Whether the app has opened the person's last route, once per sign-in. */
interface Landing {
  isBegun: boolean;
  isDone: boolean;
}

/**
 * Keeps people on routes that they may open, and returns them to their last one. After each await
 * the latest path is checked again, as the person may have moved on.
 */
export function createRouteWork() {
  const landing: Landing = { isBegun: false, isDone: false };
  let landed = Promise.resolve();
  let latest: AppNow | null = null;
  let wasEditingCard = false;

  async function land(userId: string): Promise<void> {
    const isStillHome = () =>
      latest?.userId === userId && latest.accountOpenable && latest.path === HOME_PATH;
    const cardId = await getBcgResumeIntent(userId).catch(() => null);
    if (cardId) {
      if (isStillHome()) router.replace({ pathname: cardPath, params: { cardId } });
      return;
    }
    const route = await readLastRoute(latest?.admitted ?? false);
    if (isStillHome() && route !== HOME_PATH) goTo(route);
  }

  const routeGuard: WorkItem = {
    inputs: (now) => [
      now.agreementAccepted,
      now.hydrated,
      now.accountOpenable,
      now.recoveryMode,
      now.path,
      now.navigationReady,
      now.userId,
    ],
    start(now) {
      latest = now;
      noteChatsRoute(now.path);
      // Wait until everything is known: redirecting to sign-in too early would lose a link.
      if (!now.agreementAccepted || !now.hydrated || !now.navigationReady) return;
      if (!now.accountOpenable || now.recoveryMode) {
        Object.assign(landing, { isBegun: false, isDone: false });
        if (now.path !== signInPath) goTo(signInPath);
      } else if (now.path === signInPath) {
        goTo(HOME_PATH);
      } else if (!landing.isBegun) {
        landing.isBegun = true;
        // Only Home is replaced by the last route; a link has already opened its own.
        const opened = now.path === HOME_PATH ? land(now.userId) : Promise.resolve();
        landed = opened.finally(() => {
          landing.isDone = true;
          // Nobody has remembered where the person has gone meanwhile.
          if (latest && latest.path !== HOME_PATH) void rememberLastRoute(latest.path);
        });
      }
    },
  };

  /** Keeps the link that has started the app, if its page opens only with a valid session. */
  const pageOfLink: WorkItem = {
    inputs: (now) => [now.path, now.navigationReady, now.admitted, now.recoveryMode],
    start({ path, params, navigationReady, admitted, recoveryMode }) {
      // Before its routes exist, the router has the link's path. Then it goes Home.
      if (!navigationReady && !admitted && isOnlineRoute(path)) {
        openWhenOnline({ pathname: path, params } as Href);
      }
      if (!navigationReady || !admitted || recoveryMode) return;
      const page = inbox.take('pendingPage');
      if (!page) return;
      if (path === HOME_PATH) writeHomeAddress();
      router.push(page);
    },
  };

  const lastRouteMemory: WorkItem = {
    inputs: (now) => [now.path],
    start(now) {
      // Not before the last route was restored: the first path would overwrite it.
      if (landing.isDone) void rememberLastRoute(now.path);
    },
  };

  const cardResumeClearing: WorkItem = {
    inputs: (now) => now.accountOpenable && [now.path, now.userId],
    start(now) {
      const isEditingCard = now.path === cardPath;
      if (wasEditingCard && !isEditingCard) void clearBcgResumeIntent(now.userId).catch(() => {});
      wasEditingCard = isEditingCard;
    },
  };

  /** What goes elsewhere before that would be replaced by the last route. */
  const whenLanded = () => landed;

  return { routeGuard, pageOfLink, lastRouteMemory, cardResumeClearing, whenLanded };
}
