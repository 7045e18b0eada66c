/*
 * Wraps the four staff requests of the contract, each sent through ask with the same failure text,
 * so that screens and background work needn't know the request definitions.
 */
import {
  answerStaffInvitation as answer,
  listStaffInvitations,
  type StaffInvitationMessage,
  staffStatus,
  staffTimeCode,
  type TimeCode,
} from '@/contract/staffSecurity';
import { ask } from '@/server/ask';

const options = { failure: 'Orvanta Staff Security request failed.' };

export const getNativeTbanStatus = () => ask(staffStatus, {}, options);

export const readTimeCode = (): Promise<TimeCode> => ask(staffTimeCode, {}, options);

/**
 * Unwraps the reply, so callers get the bare list and can search it directly.
 */
export const listNativeStaffInvitationMessages = async (): Promise<StaffInvitationMessage[]> =>
  (await ask(listStaffInvitations, {}, options)).messages;

export const answerStaffInvitation = (messageId: string, accepted: boolean) =>
  ask(answer, { messageId, accepted }, options);
