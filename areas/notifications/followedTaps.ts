import { fieldsOf, firstText } from '@/base/fields';
import { isShownByApp } from '@/contract/pushes';
import { pushType } from '@/server/pushFields';
import { handleNotificationNavigation } from './openNotification';
import { followedTapKey } from './storedKeys';

/** Null until the phone has been asked for that of an earlier start. */
let lastTap: string | null = null;

/**
 * Opens what was tapped, once. Of a notice that Android has shown by itself, several packages report the tap,
 * and some report it again when the app starts anew.
 */
export async function followTap(data: unknown, noticeTap = ''): Promise<void> {
  const push = fieldsOf(data);
  const tap = (!isShownByApp(pushType(push)) && firstText(push, 'pushId')) || noticeTap;
  const stored = lastTap ?? (await followedTapKey.get().catch(() => null)) ?? '';
  lastTap ??= stored;
  if (tap && tap === lastTap) return;
  lastTap = tap;
  handleNotificationNavigation(data);
  followedTapKey
    .set(tap)
    .catch((error) => console.warn('[Notifications] this tap may be followed again', error));
}
