/*
 * Turns whatever opened the app into navigation. Shared content is left in the inbox before the
 * messages tab is pushed, so it is already there when that screen looks for it. Without any, a
 * notification that carries a type goes on to followTap.
 */
import { router } from 'expo-router';

import { fieldsOf, firstText } from '@/base/fields';
import { chatsRoute } from '@/navigation/chatsRoute';
import { inbox } from '@/navigation/inbox';
import { launchIntents } from '@/platform/links/launchIntents';
import { pushText } from '@/server/pushFields';
import { followTap } from './followedTaps';

/** Receives content shared by another app, or follows the notification that opened this one. */
export async function consumeLaunchIntents(isActive: () => boolean): Promise<void> {
  const shared = fieldsOf(await launchIntents?.getShareIntent?.());
  const uris = Array.isArray(shared.uris) ? shared.uris.map(String) : [];
  if (firstText(shared, 'text') || firstText(shared, 'uri') || uris.length) {
    const text = (name: string) => String(shared[name] ?? '');
    inbox.leave({
      pendingSharedChatPayload: {
        text: text('text'),
        subject: text('subject'),
        mimeType: text('mimeType'),
        uri: text('uri'),
        uris,
        receivedAt: Date.now(),
      },
    });
    router.push(chatsRoute('/(tabs)/messages'));
  } else if (isActive()) {
    // isActive is asked only after the wait for shared content, so a caller that ended meanwhile
    // leaves this data unread.
    const opening = fieldsOf(await launchIntents?.consumeLaunchIntentData?.());
    if (pushText(opening, 'type')) await followTap(opening);
  }
}
