import { fieldsOf, firstText } from '@/base/fields';
import { isShownByApp } from '@/contract/pushes';
import { pushType } from '@/server/pushFields';
import { handleNotificationNavigation } from './openNotification';
import { followedTapsKey } from './storedKeys';

const remembered = 30;

/** The newest first. Null until the phone has been asked for those of earlier starts. */
let followed: readonly string[] | null = null;

/**
 * Opens what was tapped, once. Of a notice that Android has shown by itself, several packages report the tap,
 * and some report it again when the app starts anew, also after others.
 */
export async function followTap(data: unknown, noticeTap = ''): Promise<void> {
  const push = fieldsOf(data);
  const tap = (!isShownByApp(pushType(push)) && firstText(push, 'pushId')) || noticeTap;
  const stored = followed ?? (await followedTapsKey.get().catch(() => null)) ?? [];
  followed ??= stored;
  if (tap && followed.includes(tap)) return;
  if (tap) followed = [tap, ...followed].slice(0, remembered);
  handleNotificationNavigation(data);
  followedTapsKey
    .set(followed)
    .catch((error) => console.warn('[Notifications] this tap may be followed again', error));
}
