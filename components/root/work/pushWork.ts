/*
 * Brings pushes, tapped notifications, links and launch intents to their handlers. Calling
 * createPushWork installs the background handler at once; the jobs it returns start later, most of
 * them only when isReady holds. What opened the app is read through openedBy, whose memory
 * outlasts the restarts of a job, while listeners are attached anew at each start and removed at
 * its end.
 */
import { handleBackgroundPush } from '@/lib/notifications/backgroundPushes';
import { createChannels } from '@/lib/notifications/channels';
import { handleForegroundPush } from '@/lib/notifications/foregroundPushes';
import { consumeLaunchIntents } from '@/lib/notifications/launchIntents';
import { handleChatActionLink, handleIncomingCallLink } from '@/lib/notifications/links';
import { handleNotificationNavigation } from '@/lib/notifications/openNotification';
import { keepPushTokenRegistered } from '@/lib/notifications/pushRegistration';
import { links } from '@/platform/links/links';
import { notifications } from '@/platform/notifications/notifications';
import { push } from '@/platform/notifications/push';
import type { RootSnapshot } from '../rootSession';
import { repeat } from './repeat';
import type { WorkItem } from './workItem';

const longestTapAge = 300_000;

/**
 * The token is not part of this. Token registration checks it separately.
 */
const isReady = (now: RootSnapshot) => now.admitted && now.navigationReady && now.userId !== '';

/** What opened the app leads somewhere once, and not again at each return of the network. */
function openedBy<Opening>(
  read: () => Promise<Opening | null>,
  follow: (opening: Opening) => void,
) {
  let isDone = false;
  return async (isActive: () => boolean) => {
    if (isDone) return;
    // A failed read counts as nothing found and is not tried again, because isDone is set below
    // all the same.
    const opening = await read().catch(() => null);
    // If the run ended during the read, isDone stays false and the next run reads the opening
    // again. The second look at isDone stops a run that was overtaken by another.
    if (isDone || !isActive()) return;
    isDone = true;
    if (opening !== null) follow(opening);
  };
}

/** A job that also looks at what opened the app. */
function startWithOpening(
  followOpening: (isActive: () => boolean) => Promise<void>,
  ends: (() => void)[],
): () => void {
  // The listeners in ends are already attached here, since arguments are evaluated before the
  // call. A link that arrives while the opening is being read is therefore not missed.
  let isActive = true;
  void followOpening(() => isActive);
  return () => {
    isActive = false;
    for (const end of ends) end();
  };
}

function linkWork(name: string, handle: (link: string) => Promise<void>): WorkItem {
  // Made once for each job and not in start, or every restart would follow the opening link again.
  // The two link jobs each have their own, so both handlers are offered the same opening.
  const followOpening = openedBy(links.readOpening, handle);
  return {
    name,
    inputs: (now) => [now.admitted, now.userId, now.navigationReady],
    start: (now) =>
      isReady(now)
        ? startWithOpening(followOpening, [links.onOpen((link) => void handle(link))])
        : undefined,
  };
}

export function createPushWork() {
  // Also for what arrives before anything shows, or while nothing does.
  notifications.showInForeground();
  // Must happen while the jobs are being created: a job would wait for its start, and a push can
  // arrive before that.
  push.handleInBackground(handleBackgroundPush);

  const notificationChannels: WorkItem = {
    name: 'notification channels',
    start() {
      void createChannels();
      return undefined;
    },
  };

  const pushTokenRegistration: WorkItem = {
    name: 'push token registration',
    inputs: (now) => [now.admitted, now.navigationReady, now.userId, now.token],
    start: (now) => (isReady(now) && now.token ? keepPushTokenRegistered(now.token) : undefined),
  };

  const launchIntents: WorkItem = {
    name: 'share and launch intents',
    inputs: (now) => [now.admitted, now.userId, now.navigationReady],
    start(now) {
      if (!isReady(now)) return undefined;
      let isActive = true;
      const end = repeat(
        () => consumeLaunchIntents(() => isActive),
        '[EntryRouting] native intent consume failed:',
      );
      return () => {
        isActive = false;
        end();
      };
    },
  };

  const followOpeningPush = openedBy(push.readOpening, handleNotificationNavigation);

  const pushesAndTaps: WorkItem = {
    name: 'foreground pushes and opened notifications',
    inputs: (now) => [now.admitted, now.navigationReady, now.userId],
    start(now) {
      if (!isReady(now)) return undefined;
      // Runs at every start of the job and not just the first, unlike the opening push, and is not
      // stopped when the run ends.
      void followMissedTap();
      return startWithOpening(followOpeningPush, [
        push.onMessage((message) => void handleForegroundPush(message, now.userId)),
        push.onOpened(handleNotificationNavigation),
        notifications.onTap(handleNotificationNavigation),
      ]);
    },
  };

  return {
    notificationChannels,
    pushTokenRegistration,
    launchIntents,
    chatActionLinks: linkWork('chat-action links', handleChatActionLink),
    incomingCallLinks: linkWork('incoming-call links', handleIncomingCallLink),
    pushesAndTaps,
  };
}

/** A tap from before anybody listened: the one that opened the app, or one without a connection. */
async function followMissedTap(): Promise<void> {
  const tap = await notifications.takeMissedTap().catch(() => null);
  // Age counts in milliseconds, so the limit is five minutes: a tap shown 299,999 ago is followed,
  // one shown 300,000 ago is not. Without a positive shownAt the age is unknown and the tap counts
  // as recent.
  const isOld = tap !== null && tap.shownAt > 0 && Date.now() - tap.shownAt >= longestTapAge;
  if (tap && !isOld && Object.keys(tap.data).length) handleNotificationNavigation(tap.data);
}
