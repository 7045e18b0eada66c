import { repeat } from '@/areas/account/work/repeat';
import { type AppNow, perPerson, perSession, type WorkItem } from '@/areas/account/work/workItem';
import { handleIncomingCallLink } from '@/areas/calls/callLink';
import { links } from '@/platform/links/links';
import { notifications } from '@/platform/notifications/notifications';
import { push } from '@/platform/notifications/push';
import { handleBackgroundPush } from './backgroundPushes';
import { createChannels } from './channels';
import { followTap } from './followedTaps';
import { handleForegroundPush } from './foregroundPushes';
import { consumeLaunchIntents } from './launchIntents';
import { keepPushTokenRegistered } from './pushRegistration';
import { handleChatActionLink } from './quickActions/chatLink';

/** Navigation has to wait until the routes exist. */
const whenReady = (now: AppNow) => now.navigationReady && perPerson(now);

/** Follows the link or push that opened the app only once, although the work may restart. */
function openedBy<Opening>(
  read: () => Promise<Opening | null>,
  follow: (opening: Opening) => void,
) {
  let isDone = false;
  return async (isCurrent: () => boolean) => {
    if (isDone) return;
    const opening = await read().catch(() => null);
    if (isDone || !isCurrent()) return;
    isDone = true;
    if (opening !== null) follow(opening);
  };
}

function linkWork(handle: (link: string) => Promise<void>): WorkItem {
  const followOpening = openedBy(links.readOpening, handle);
  return {
    inputs: whenReady,
    start(_now, isCurrent) {
      void followOpening(isCurrent);
      return links.onOpen((link) => void handle(link));
    },
  };
}

/** `whenLanded`: the app has opened the person's last page. */
export function createPushWork(whenLanded: () => Promise<void>) {
  // Registered at once, for pushes that arrive before or without any screen.
  push.handleInBackground(handleBackgroundPush);

  const notificationChannels: WorkItem = {
    start: () => void createChannels(),
  };

  const pushTokenRegistration: WorkItem = {
    inputs: (now) => now.navigationReady && perSession(now),
    start: ({ token }) => keepPushTokenRegistered(token),
  };

  const launchIntents: WorkItem = {
    inputs: whenReady,
    start: (_now, isCurrent) =>
      repeat(() => consumeLaunchIntents(isCurrent), '[EntryRouting] native intent consume failed:'),
  };

  const followOpeningPush = openedBy(push.readOpening, followTap);

  const foregroundPushes: WorkItem = {
    inputs: whenReady,
    start: ({ userId }) => push.onMessage((message) => void handleForegroundPush(message, userId)),
  };

  /** Also without a network, which may come back when the person is busy with something else. */
  const taps: WorkItem = {
    inputs: (now) =>
      now.navigationReady && now.accountOpenable && !now.recoveryMode && [now.userId],
    start(_now, isCurrent) {
      void whenLanded().then(() => {
        if (!isCurrent()) return;
        void followMissedTap();
        void followOpeningPush(isCurrent);
      });
      const ends = [
        push.onOpened((data) => void followTap(data)),
        notifications.onTap(({ data, id }) => void followTap(data, id)),
      ];
      return () => {
        for (const end of ends) end();
      };
    },
  };

  return {
    notificationChannels,
    pushTokenRegistration,
    launchIntents,
    chatActionLinks: linkWork(handleChatActionLink),
    incomingCallLinks: linkWork(handleIncomingCallLink),
    foregroundPushes,
    taps,
  };
}

/** A tap from before the listener was registered, such as the one that opened the app. */
async function followMissedTap(): Promise<void> {
  const tap = await notifications.takeMissedTap().catch(() => null);
  if (tap && Object.keys(tap.data).length) await followTap(tap.data, tap.id);
}
