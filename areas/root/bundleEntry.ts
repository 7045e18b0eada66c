import { handleBackgroundPush } from '@/areas/notifications/backgroundPushes';
import { runInlineChatTask } from '@/areas/notifications/quickActions/inlineChat';
import { launchScreen } from '@/platform/app/launchScreen';
import { registerMediaGlobals } from '@/platform/calls/mediaGlobals';
import { registerChatTask } from '@/platform/notifications/chatNotifications';
import { push } from '@/platform/notifications/push';
import { pushType } from '@/server/pushFields';

// Modules run when they are first used. A browser's address has to be read before the router changes it.
import '@/platform/links/launchIntents';
import '@/platform/links/links';
import '@/platform/touch/backAction';

// What has to be there before any screen, also where Android starts the app for a push alone.

// The launch picture stays until the first gate or screen has been drawn.
launchScreen.keep();

registerMediaGlobals();

// The root layout's handler takes this one's place as soon as it is loaded.
push.handleInBackground(async (message) => {
  const type = pushType(message.data);
  console.info('[FCM bootstrap] background message received:', type || 'unknown');
  await handleBackgroundPush(message);
});

registerChatTask('OrvantaInlineChat', runInlineChatTask);
