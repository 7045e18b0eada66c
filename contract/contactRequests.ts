import { array, type DecoderType, natural, object, string, uuid } from 'decoders';

import { apiPath } from './api';
import { procedure } from './procedures';
import { text } from './values';

/** A person as others see them. */
export const publicIdentity = object({ ovUserId: string, name: text, phone: text, avatar: text });
export type PublicIdentity = DecoderType<typeof publicIdentity>;

interface ContactRequestRow {
  id: string;
  /** The request's id in answers. */
  supabaseId: string;
  fromUid: string;
  fromName: string;
  fromPhone: string;
  fromAvatar: string;
  toUid: string;
  toName: string;
  toPhone: string;
  toAvatar: string;
  note: string;
  requestType: 'contact_request' | 'resync_request';
  /** In milliseconds. */
  createdAt: number;
}

export const listContactRequests = procedure('orvanta_list_contact_requests', {
  p_user_id: 'uuid',
  p_direction: 'text',
  p_status: 'text',
}).returns<ContactRequestRow[]>();

export const searchUsersForContact = procedure('orvanta_search_users_for_contact', {
  p_query: 'text',
  p_requester_uid: 'uuid',
}).returns<PublicIdentity[]>();

/** Why it was refused, for the person to read. */
interface Refused {
  ok: false;
  error: string;
}

export const sendContactRequest = procedure('orvanta_send_contact_request', {
  p_from_user_id: 'uuid',
  p_to_user_id: 'uuid',
  p_note: 'text',
}).returns<{ ok: true; action: string } | Refused>();

export const respondContactRequest = procedure('orvanta_respond_contact_request', {
  p_request_id: 'text',
  p_responder_user_id: 'uuid',
  p_action: 'text',
}).returns<{ ok: true; requestType: string; relationshipId: string | null } | Refused>();

/** Their deadline leaves time for another attempt. The reply says how many phones got the push. */
const push = { reply: { sent: natural }, deadline: 8000 };

/** The server reads the names from the request itself. */
export const announceContactRequest = apiPath('POST /push/contact-request', {
  request: { recipientOvUserId: uuid, fromOvUserId: text, fromName: text },
  ...push,
});
export const announceAcceptance = apiPath('POST /push/contact-request-accepted', {
  request: {
    recipientOvUserId: uuid,
    acceptedByUid: text,
    acceptedByName: text,
    acceptedByPhone: text,
    acceptedByAvatar: text,
  },
  ...push,
});

/** Somebody has accepted a request of the signed-in person. */
const contactAcceptance = object({
  id: text,
  /** The person who accepted. */
  ovUserId: text,
  name: text,
  phone: text,
  avatar: text,
  acceptedAt: text,
  requestType: text,
  relationshipId: text,
  /** The former id of somebody with a new account; else "". */
  historicalUserId: text,
  historicalRelationshipId: text,
});
export type ContactAcceptance = DecoderType<typeof contactAcceptance>;

export const contactAcceptances = apiPath('GET /push/contact-acceptances', {
  reply: { events: array(contactAcceptance) },
});
export const acknowledgeAcceptances = apiPath('POST /push/contact-acceptances/ack', {
  request: { ids: array(string) },
});
