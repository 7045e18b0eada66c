/** A message of the office. A "staff_invitation" offers a post on the staff, and awaits an answer. */
export interface StaffInvitationMessage {
  id: string;
  message_type: 'staff_invitation' | 'notice';
  title: string;
  body: string;
  /** Of a post: what one would be. */
  role: string | null;
  accepted: boolean | null;
  created_at: string;
}

/** The number by which the staff's other offices know somebody. It changes by itself. */
export interface TimeCode {
  code: string;
  /** In milliseconds, by the server's clock. */
  validUntil: number;
}

/** What the edge function "cc-staff-security" does, by the `action` of the request. */
export interface StaffSecurity {
  native_tban_status: { request: object; reply: { eligible: boolean } };
  native_tban_code: { request: object; reply: TimeCode };
  list_native_staff_invitation_messages: {
    request: object;
    reply: { messages: StaffInvitationMessage[] };
  };
  answer_native_staff_invitation: {
    request: { messageId: string; accepted: boolean };
    reply: object;
  };
}
