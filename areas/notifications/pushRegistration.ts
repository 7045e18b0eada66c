import { keyedQueue, singleFlight } from '@/base/async';
import { getOrvantaDeviceContext } from '@/base/device/deviceIdentity';
import { registerPushToken } from '@/contract/account';
import { isInForeground, onReturnToForeground } from '@/platform/app/appState';
import { notifications } from '@/platform/notifications/notifications';
import { push } from '@/platform/notifications/push';
import { ask } from '@/server/ask';

let hasAsked = false;

/** Asks at most once per start, and only while the app is visible. */
async function mayNotify(): Promise<boolean> {
  const permission = await notifications.readPermission();
  if (permission.isGranted || !permission.canAsk || hasAsked || !isInForeground()) {
    return permission.isGranted;
  }
  hasAsked = true;
  return (await notifications.askPermission()).isGranted;
}

/**
 * Registers the push token, now and whenever it may have changed. Returns the function that ends
 * it.
 */
export function keepPushTokenRegistered(sessionToken: string): () => void {
  let isActive = true;
  const enqueue = keyedQueue();

  async function register(changedToken?: string): Promise<void> {
    if (!(await mayNotify())) {
      console.warn('[Notifications] Android notification permission not granted');
      return;
    }
    const token = (changedToken ?? (await push.getToken()))?.trim();
    if (!token || !isActive) return;
    const device = await getOrvantaDeviceContext();
    if (!isActive) return;
    await ask(registerPushToken, { ...device, token }, { token: sessionToken });
  }

  /** In order: a token that changes during a registration is registered after it. */
  const registerInTurn = (token?: string) =>
    enqueue('token', async () => {
      if (isActive) await register(token);
    }).catch((error) => console.warn('FCM token registration failed:', error));

  const refresh = singleFlight(() => registerInTurn());
  void refresh();
  const ends = [
    onReturnToForeground(() => void refresh()),
    push.onToken((token) => {
      console.info('[Notifications] FCM token rotated; refreshing Orvanta device route');
      void registerInTurn(token);
    }),
  ];
  return () => {
    isActive = false;
    for (const end of ends) end();
  };
}
