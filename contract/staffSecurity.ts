import {
  array,
  boolean,
  type DecoderType,
  nullable,
  number,
  object,
  oneOf,
  string,
} from 'decoders';

import { pathsWith } from './api';

/** A message of the office. A "staff_invitation" offers a post on the staff, and awaits an answer. */
const staffInvitationMessage = object({
  id: string,
  message_type: oneOf(['staff_invitation', 'notice']),
  title: string,
  body: string,
  /** The role that an invitation offers. */
  role: nullable(string),
  accepted: nullable(boolean),
  created_at: string,
});
export type StaffInvitationMessage = DecoderType<typeof staffInvitationMessage>;

/** The number by which the staff's other offices know somebody. It changes by itself. */
const timeCode = object({
  code: string,
  /** In milliseconds, by the server's clock. */
  validUntil: number,
});
export type TimeCode = DecoderType<typeof timeCode>;

const path = pathsWith({ service: 'functions' });
const address = 'POST /cc-staff-security';

export const staffStatus = path(address, {
  action: 'native_tban_status',
  reply: { eligible: boolean },
});
export const staffTimeCode = path(address, { action: 'native_tban_code', reply: timeCode });
export const listStaffInvitations = path(address, {
  action: 'list_native_staff_invitation_messages',
  reply: { messages: array(staffInvitationMessage) },
});
export const answerStaffInvitation = path(address, {
  action: 'answer_native_staff_invitation',
  request: { messageId: string, accepted: boolean },
});
