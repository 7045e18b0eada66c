import { clearStored } from '@/areas/storedKeys';
import { withDeadline } from '@/base/async';
import { pushApiUrl } from '@/config/environment';
import { notifications } from '@/platform/notifications/notifications';
import { getOrvantaAuthHeaders } from '@/server/headers';
import { useAppStore } from '@/store/appStore';

const logoutTimeout = 5000;

/** Works offline, too. */
export async function signOut(): Promise<void> {
  const headers = getOrvantaAuthHeaders();
  if (headers.Authorization) {
    const request = fetch(pushApiUrl('/auth/logout'), { method: 'POST', headers });
    // If the server can't be reached, the session expires by itself after some days.
    await withDeadline(request, logoutTimeout, 'No answer').catch(() => {});
  }
  // Whatever can't be removed must not keep the person signed in.
  await clearStored('session').catch(() => {});
  // Notifications may show messages to this person.
  await notifications.dismissAll();
  useAppStore.getState().setUser(null);
}
