import type { StaffInvitationMessage, StaffSecurity, TimeCode } from '@/contract/staffSecurity';
import { actionsOf } from '@/server/askAction';

const askStaffSecurity = actionsOf<StaffSecurity>(
  'cc-staff-security',
  'Orvanta Staff Security request failed.',
);

export const getNativeTbanStatus = () => askStaffSecurity('native_tban_status', {});

export const readTimeCode = (): Promise<TimeCode> => askStaffSecurity('native_tban_code', {});

export async function listNativeStaffInvitationMessages(): Promise<StaffInvitationMessage[]> {
  const { messages } = await askStaffSecurity('list_native_staff_invitation_messages', {});
  return Array.isArray(messages) ? messages : [];
}

export const answerStaffInvitation = (messageId: string, accepted: boolean) =>
  askStaffSecurity('answer_native_staff_invitation', { messageId, accepted });
