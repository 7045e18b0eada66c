import { chatNoticeOf } from '@/lib/notifications/chatNotice';
import { isChatType, pushType } from '@/lib/notifications/pushFields';
import { runInlineChatTask } from '@/lib/notifications/quickActions/inlineChat';
import { registerChatTask, showChatNotice } from '@/platform/notifications/chatNotifications';
import { launchScreen } from '@/platform/app/launchScreen';
import { registerMediaGlobals } from '@/platform/calls/mediaGlobals';
import { push } from '@/platform/notifications/push';

// What has to be there before any screen, also where Android starts the app for a push alone.

// The launch picture stays until the first gate or screen has been drawn.
launchScreen.keep();

registerMediaGlobals();

// The root layout's handler takes this one's place as soon as it is loaded.
push.handleInBackground(async ({ data }) => {
  const type = pushType(data);
  console.info('[FCM bootstrap] background message received:', type || 'unknown');
  if (isChatType(type)) await showChatNotice(chatNoticeOf(data));
});

registerChatTask('OrvantaInlineChat', runInlineChatTask);
