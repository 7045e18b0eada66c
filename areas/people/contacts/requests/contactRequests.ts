/*
 * Lists, searches, sends and answers contact requests through server procedures. Replies arrive as
 * unknown data, so each is read field by field into a fixed shape with defaults. Sending and
 * answering go through `withSecondTry`, since an answer can get lost after the server has acted. A
 * refusal comes back as `ok: false` with an error text, while a failed call rejects.
 */
import { fieldsOf } from '@/base/fields';
import {
  listContactRequests,
  respondContactRequest,
  searchUsersForContact,
  sendContactRequest,
} from '@/contract/contactRequests';
import { runProcedure } from '@/server/runProcedure';
import { withSecondTry } from '@/server/secondTry';
import { type FoundPerson, filledText } from '../contactRecords';
import { type RequestTexts, requestTextsOf } from './contactRequestsRepository';

/** A pending request. */
export interface ContactRequest extends RequestTexts {
  id: string;
  /** The id that an answer refers to. */
  supabaseId: string;
  /**
   * Any value from the server other than "resync_request" is read as "contact_request".
   */
  requestType: 'contact_request' | 'resync_request';
  /** In milliseconds; 0 when unknown. */
  createdAt: number;
}

/**
 * A reply that isn't an array counts as an empty list.
 */
const listOf = (data: unknown): unknown[] => (Array.isArray(data) ? data : []);

function requestOf(value: unknown): ContactRequest {
  const row = fieldsOf(value);
  const id = filledText(row, 'id');
  return {
    ...requestTextsOf(row),
    id,
    supabaseId: filledText(row, 'supabaseId') || id,
    requestType: row.requestType === 'resync_request' ? 'resync_request' : 'contact_request',
    createdAt: Number(row.createdAt) || 0,
  };
}

export async function listPendingRequests(
  owner: string,
  direction: 'incoming' | 'outgoing',
): Promise<ContactRequest[]> {
  const values = { p_user_id: owner, p_direction: direction, p_status: 'pending' };
  return listOf(await runProcedure(listContactRequests, values)).map(requestOf);
}

/** Searches by part of a name or number. */
export async function searchPeople(owner: string, text: string): Promise<FoundPerson[]> {
  const query = text.trim();
  // Blank text or a missing owner never reaches the server.
  if (!owner || !query) return [];
  const values = { p_query: query, p_requester_uid: owner };
  return listOf(await runProcedure(searchUsersForContact, values))
    .map((value) => {
      // Rows without an id are dropped below, as no request could be addressed to them.
      const row = fieldsOf(value);
      return {
        ovUserId: filledText(row, 'ovUserId', 'id').trim(),
        name: filledText(row, 'name', 'displayName'),
        phone: filledText(row, 'phone'),
        avatar: filledText(row, 'avatar', 'photo_url'),
      };
    })
    .filter(({ ovUserId }) => ovUserId);
}

interface SentRequest {
  ok: boolean;
  error: string;
  action: string;
}

/** The server may also restore an earlier relationship; `action` says so. */
export async function createRequest(from: string, to: string, note: string): Promise<SentRequest> {
  const values = { p_from_user_id: from, p_to_user_id: to, p_note: note };
  // Tells a repeated request from a lost answer. If try 1 is saved but its answer is lost, try 2
  // gets "request_already_sent" and counts as success. The same error on try 1 means an older
  // request is waiting, so `ok` stays false.
  let tries = 0;
  const send = () => {
    tries += 1;
    return runProcedure(sendContactRequest, values);
  };
  const reply = fieldsOf(await withSecondTry(send));
  const error = filledText(reply, 'error');
  return {
    // The first try has arrived, and only its answer was lost.
    ok: reply.ok === true || (tries > 1 && error === 'request_already_sent'),
    error,
    action: filledText(reply, 'action') || 'request_created',
  };
}

interface RequestAnswer {
  ok: boolean;
  error: string;
  relationshipId: string;
  requestType: string;
}

export async function respondToRequest(
  request: ContactRequest,
  responder: string,
  action: 'accepted' | 'rejected',
): Promise<RequestAnswer> {
  // Uses `supabaseId`, as `id` may differ from it.
  const given = {
    p_request_id: request.supabaseId,
    p_responder_user_id: responder,
    p_action: action,
  };
  const reply = fieldsOf(await withSecondTry(() => runProcedure(respondContactRequest, given)));
  return {
    ok: reply.ok === true,
    error: filledText(reply, 'error'),
    relationshipId: filledText(reply, 'relationshipId'),
    requestType: filledText(reply, 'requestType') || 'contact_request',
  };
}
