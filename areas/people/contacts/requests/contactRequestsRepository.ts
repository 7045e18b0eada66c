import { type Fields, fieldsOf, firstText } from '@/base/fields';
import { supabase } from '@/server/client';

const textColumns = {
  fromUid: 'from_uid',
  fromName: 'from_name',
  fromPhone: 'from_phone',
  fromAvatar: 'from_avatar',
  toUid: 'to_uid',
  toName: 'to_name',
  toPhone: 'to_phone',
  toAvatar: 'to_avatar',
  note: 'note',
} as const;

const textNames = Object.keys(textColumns) as (keyof typeof textColumns)[];

/** The fields about the two people. */
export type RequestTexts = Record<keyof typeof textColumns, string>;

/** Accepts the client's field names and the columns'. */
export const requestTextsOf = (fields: Fields): RequestTexts =>
  Object.fromEntries(
    textNames.map((name) => [name, firstText(fields, name, textColumns[name])]),
  ) as RequestTexts;

/** A row of the table, together with every key of its metadata. */
export interface ContactRequestRecord extends Fields, RequestTexts {
  /** The legacy document's id if there is one, else the row's. */
  id: string;
  supabaseId: string;
  status: string;
  createdAt: string | null;
  updatedAt: string | null;
}

const requests = () => supabase.from('ov_contact_requests');

function recordOf(value: unknown): ContactRequestRecord {
  const row = fieldsOf(value);
  return {
    ...fieldsOf(row.metadata),
    ...row,
    ...requestTextsOf(row),
    id: String(row.firestore_doc_id || row.id || ''),
    supabaseId: String(row.id || ''),
    status: String(row.status || 'pending'),
    createdAt: (row.created_at as string) ?? null,
    updatedAt: (row.updated_at as string) ?? null,
  };
}

async function listNewest(
  side: 'from_uid' | 'to_uid',
  uid: string,
  limit: number,
  status?: string,
): Promise<ContactRequestRecord[]> {
  if (!uid) return [];
  const { data, error } = await requests()
    .select('*')
    .match({ [side]: uid, ...(status && { status }) })
    .order('created_at', { ascending: false })
    .limit(limit);
  if (error) throw error;
  return data.map(recordOf);
}

/** Requests that this person has yet to answer, newest first. */
export const listIncomingContactRequests = (uid: string, limit = 100) =>
  listNewest('to_uid', uid, limit, 'pending');

/** Includes answered ones, newest first. */
export const listSentContactRequests = (uid: string, limit = 100) =>
  listNewest('from_uid', uid, limit);

/** Accepts the client's field names and the columns'. */
export async function createContactRequest(input: Fields): Promise<ContactRequestRecord | null> {
  const texts = requestTextsOf(input);
  if (!texts.fromUid || !texts.toUid) return null;
  const row: Fields = {
    firestore_doc_id: input.firestore_doc_id || input.firestoreDocId || input.id || null,
    status: input.status || 'pending',
    updated_at: new Date().toISOString(),
    metadata: fieldsOf(input.metadata),
  };
  for (const name of textNames) row[textColumns[name]] = texts[name];
  const { data, error } = await requests().insert(row).select('*').maybeSingle();
  if (error) throw error;
  return data ? recordOf(data) : null;
}

/** Accepts the id of the row or of the legacy document. */
export async function updateContactRequestStatus(
  id: string,
  status: string,
): Promise<ContactRequestRecord | null> {
  if (!id || !status) return null;
  const change = { status, updated_at: new Date().toISOString() };
  for (const column of ['id', 'firestore_doc_id']) {
    const { data, error } = await requests()
      .update(change)
      .eq(column, id)
      .select('*')
      .maybeSingle();
    if (error) throw error;
    if (data) return recordOf(data);
  }
  return null;
}
