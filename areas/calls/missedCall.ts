import type { Fields } from '@/base/fields';
import { notifications } from '@/platform/notifications/notifications';
import { randomUuid } from '@/platform/security/random';
import { pushText, pushType } from '@/server/pushFields';

export const MISSED_CALL_CHANNEL = 'missed_calls';

/** Shows one notification per call, even if both a push and this phone report it. */
export async function showMissedCall(call: Fields): Promise<void> {
  const isVideo = String(call.isVideo) === 'true';
  await notifications.show({
    id: `call:${pushText(call, 'call') || randomUuid()}`,
    channelId: MISSED_CALL_CHANNEL,
    title: isVideo ? 'Missed video call' : 'Missed audio call',
    body: `Missed call from ${pushText(call, 'caller') || 'Unknown'}`,
    data: { ...call, type: 'missed_call' },
  });
}

/** For people who see them in the list of calls. Never fails. */
export async function dismissMissedCalls(): Promise<void> {
  await notifications
    .dismissWhere((push) => ['missed_call', 'call_missed'].includes(pushType(push)))
    .catch((error) => console.warn('[Notifications] notices of seen calls stay', error));
}
