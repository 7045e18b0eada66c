import { loadPhoneAuthoritativeContacts } from '@/areas/people/contacts/contactRuntime';
import { type Fields, firstText } from '@/base/fields';
import { notifications } from '@/platform/notifications/notifications';
import { randomUuid } from '@/platform/security/random';
import { pushText, pushType } from '@/server/pushFields';

export const MISSED_CALL_CHANNEL = 'missed_calls';

/** The group, or the caller as this person knows them. The call comes as a record or a push. */
async function callerNameOf(call: Fields): Promise<string> {
  const told = pushText(call, 'caller') || 'Unknown';
  if (pushText(call, 'group')) return firstText(call, 'groupName') || told;
  const contacts = await loadPhoneAuthoritativeContacts(firstText(call, 'toUid', 'calleeOvUserId'));
  const caller = firstText(call, 'fromUid', 'callerOvUserId');
  return contacts.find(({ ovUserId }) => ovUserId === caller)?.name || told;
}

/** Shows one notification per call, even if both a push and this phone report it. */
export async function showMissedCall(call: Fields): Promise<void> {
  const isVideo = String(call.isVideo) === 'true';
  await notifications.show({
    id: `call:${pushText(call, 'call') || randomUuid()}`,
    channelId: MISSED_CALL_CHANNEL,
    title: isVideo ? 'Missed video call' : 'Missed audio call',
    body: `Missed call from ${await callerNameOf(call)}`,
    data: { ...call, type: 'missed_call' },
  });
}

/** For people who see them in the list of calls. Never fails. */
export async function dismissMissedCalls(): Promise<void> {
  await notifications
    .dismissWhere((push) => ['missed_call', 'call_missed'].includes(pushType(push)))
    .catch((error) => console.warn('[Notifications] notices of seen calls stay', error));
}
