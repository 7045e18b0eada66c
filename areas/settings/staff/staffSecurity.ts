import { withSignal } from '@/base/async';
import { fieldsOf, textOf } from '@/base/fields';
import { BACKEND_CLIENT_KEY, ORVANTA_DATABASE_URL } from '@/config/environment';
import type { StaffInvitationMessage, StaffSecurity, TimeCode } from '@/contract/staffSecurity';
import { requireOrvantaAuthHeaders } from '@/server/headers';

/** In milliseconds. */
const answerTimeout = 15_000;
const failure = 'Orvanta Staff Security request failed.';

/** Asks the edge function of the staff's office. */
async function askStaffSecurity<Action extends keyof StaffSecurity>(
  action: Action,
  request: StaffSecurity[Action]['request'],
): Promise<StaffSecurity[Action]['reply']> {
  const headers = {
    ...requireOrvantaAuthHeaders(),
    apikey: BACKEND_CLIENT_KEY,
    'Content-Type': 'application/json',
  };
  const body = JSON.stringify({ ...request, action });
  const send = async (signal: AbortSignal) => {
    const address = `${ORVANTA_DATABASE_URL}/functions/v1/cc-staff-security`;
    const response = await fetch(address, { method: 'POST', headers, body, signal });
    const reply = fieldsOf(await response.json().catch(() => null));
    if (!response.ok || reply.ok === false) throw new Error(textOf(reply.error) || failure);
    return reply;
  };
  return withSignal(send, answerTimeout, failure);
}

export const getNativeTbanStatus = () => askStaffSecurity('native_tban_status', {});

export const readTimeCode = (): Promise<TimeCode> => askStaffSecurity('native_tban_code', {});

export async function listNativeStaffInvitationMessages(): Promise<StaffInvitationMessage[]> {
  const { messages } = await askStaffSecurity('list_native_staff_invitation_messages', {});
  return Array.isArray(messages) ? messages : [];
}

export const answerStaffInvitation = (messageId: string, accepted: boolean) =>
  askStaffSecurity('answer_native_staff_invitation', { messageId, accepted });
