import { handlePendingChoice } from '@/areas/calls/incoming/pendingChoice';
import { lastAsLongAsCall } from '@/areas/calls/phone/callJobs';
import { callEngine } from '@/areas/calls/phone/phoneEngine';
import { handleBackgroundPush } from '@/areas/notifications/backgroundPushes';
import { runInlineChatTask } from '@/areas/notifications/quickActions/inlineChat';
import { readSignedInUser } from '@/areas/notifications/signedInUser';
import { registerBackgroundTask } from '@/platform/app/backgroundTask';
import { launchScreen } from '@/platform/app/launchScreen';
import { registerMediaGlobals } from '@/platform/calls/mediaGlobals';
import { registerChatTask } from '@/platform/notifications/chatNotifications';
import { notifications } from '@/platform/notifications/notifications';
import { push } from '@/platform/notifications/push';
import { pushType } from '@/server/pushFields';

// First: the browser's address has to be read before the router changes it.
import '@/platform/links/launchIntents';
import '@/platform/links/links';
import '@/platform/touch/backAction';

// Needed before any screen, and when Android starts the app only for a push.

// The launch screen stays until the first screen is drawn.
launchScreen.keep();

registerMediaGlobals();

// While Android's own ringing screen is in front, the phone asks the script how to show a notice.
notifications.showInForeground();

// The root layout replaces this handler once it is loaded.
push.handleInBackground(async (message) => {
  const type = pushType(message.data);
  console.info('[FCM bootstrap] background message received:', type || 'unknown');
  await handleBackgroundPush(message);
});

registerChatTask(runInlineChatTask);

registerBackgroundTask('OrvantaCall', () => lastAsLongAsCall(callEngine));

// On Android's own ringing screen people also decline while the app is closed.
registerBackgroundTask('OrvantaDeclineCall', async () => {
  if (await readSignedInUser()) await handlePendingChoice();
});
