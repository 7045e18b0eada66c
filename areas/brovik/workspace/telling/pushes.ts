import {
  pushTicket,
  sendTailoringPush,
  type TailoringPush,
  tailoringPushes,
} from '@/contract/tailoringPushes';
import { ask } from '@/server/ask';
import { runProcedure } from '@/server/runProcedure';

/**
 * Returns whether the other side has a phone that a push wakes. The server sends the push by itself when it stores
 * the record, so store that first.
 */
export async function sendBrovikPush(
  toUid: string,
  endpoint: TailoringPush,
  recordId: string,
): Promise<boolean> {
  try {
    const { ok, token } = await runProcedure(pushTicket, { p_user_id: toUid });
    if (!ok || !token) {
      console.log('[BrovikPush] recipient has no FCM token', toUid);
      return false;
    }
    await ask(sendTailoringPush(endpoint), { token, [tailoringPushes[endpoint]]: recordId });
    return true;
  } catch (error) {
    console.warn('[BrovikPush] delivery failed', endpoint, error);
    return false;
  }
}
