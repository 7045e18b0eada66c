/*
 * Keeps the staff of a business: lists, saves, removes and compares members. One mapping serves
 * both ways, from row to member and back to a row with its payload. Saving and comparing share the
 * same conversion, so a change is judged by what would be written. An id counts only together with
 * its business.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { changesSince } from '../mapping/changes';
import {
  filled,
  given,
  inExtras,
  listIn,
  mapFields,
  type RecordOf,
  rowOf,
  sameNames,
} from '../mapping/choices';
import { listRows, removeRow, saveRow } from '../mapping/rows';

const table = 'brovik_staff';

/**
 * Names with a dot are looked up in the row's payload, the others in its columns. A phone, for
 * example, may come from staff_phone, or from staffPhone or phone in the payload, and is '' if
 * none has it.
 */
const member = {
  id: filled('id', '.id').or(''),
  ...sameNames({
    ...{ businessUid: '', role: 'staff', department: 'production', status: 'active' },
    ...{ activeJobs: 0, completedJobs: 0 },
  }),
  name: filled('staff_name', '.staffName', '.name').or(''),
  phone: filled('staff_phone', '.staffPhone', '.phone').or(''),
  email: filled('staff_email', '.staffEmail', '.email').or(''),
  skills: listIn<string>('skill_tags', '.skillTags', '.skills'),
  createdAt: given<number>('created_at_ms', '.createdAt'),
  updatedAt: given<number>('updated_at_ms', '.updatedAt'),
  /** By which orders know the member. */
  ...inExtras({ code: '', active: true }),
};

export type BrovikStaffMember = RecordOf<typeof member>;

const memberOf = (row: Fields): BrovikStaffMember => mapFields(member, row, fieldsOf(row.payload));

/**
 * The business uid goes into tailor_uid as well, a column that the mapping doesn't know but the
 * list below searches. It is set after the spread, so it wins.
 */
const memberToRow = (fields: Fields): Fields => ({
  ...rowOf(member, fields, 'payload'),
  tailor_uid: fields.businessUid,
});

/** What the server takes of the second state, if it was made from the first. */
export const changesOfMember = (before: BrovikStaffMember | null, after: Fields): string[] =>
  changesSince([before], after, memberToRow, 'payload');

export const upsertBrovikStaff = async (id: string, fields: Fields): Promise<BrovikStaffMember> =>
  // Two businesses may both have a "T1".
  memberOf(await saveRow(table, memberToRow({ ...fields, id }), 'business_uid,id'));

/** By name. */
export async function listBrovikStaff(
  businessUid: string,
  limit = 300,
): Promise<BrovikStaffMember[]> {
  // Finds a member whose row names the business in either of the two columns.
  const either = { columns: ['business_uid', 'tailor_uid'], is: businessUid };
  return (await listRows(table, { either, sorted: ['staff_name'], limit })).map(memberOf);
}

export async function deleteBrovikStaff(businessUid: string, id: string): Promise<void> {
  // A blank id is refused before anything is removed, and " T1 " is looked up as "T1". The
  // business is part of the condition so that another's "T1" stays.
  if (!id.trim()) throw new Error('Staff id is required');
  await removeRow(table, { id: id.trim(), business_uid: businessUid });
}
