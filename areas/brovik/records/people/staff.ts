import { type Fields, fieldsOf } from '@/base/fields';
import { changesSince } from '../mapping/changes';
import { filled, given, listIn, mapFields, type RecordOf } from '../mapping/choices';
import { listRows, removeRow, saveRow } from '../mapping/rows';

const table = 'brovik_staff';

const name = filled('.staffName', '.name', 'staff_name').or('');
const phone = filled('.staffPhone', '.phone', 'staff_phone').or('');
const email = filled('.staffEmail', '.email', 'staff_email').or('');
const skills = listIn<string>('.skillTags', '.skills', 'skill_tags');

const member = {
  id: filled('.id', 'id', 'staff_id').or(''),
  staffId: filled('.staffId', 'staff_id', 'id').or(''),
  businessUid: filled('.businessUid', 'business_uid').or(''),
  tailorUid: filled('.tailorUid', 'tailor_uid').or(''),
  /** By which orders know the member. */
  code: filled('.code').or(''),
  ownerUid: filled('.ownerUid', 'business_uid').or(''),
  active: given('.active').or(true).flag(),
  staffUid: filled('.staffUid', 'staff_uid').or(''),
  staffName: name,
  name,
  staffPhone: phone,
  phone,
  staffEmail: email,
  email,
  role: filled('.role', 'role').or('staff'),
  department: filled('.department', 'department').or('production'),
  skillTags: skills,
  skills,
  activeJobs: filled('.activeJobs', 'active_jobs').number(),
  completedJobs: filled('.completedJobs', 'completed_jobs').number(),
  status: filled('.status', 'status').or('active'),
  source: filled('.source', 'source').or('brovik_staff'),
  createdAt: filled<number>('.createdAt', 'created_at_ms'),
  updatedAt: filled<number>('.updatedAt', 'updated_at_ms'),
};

export type BrovikStaffMember = RecordOf<typeof member>;

const memberOf = (row: Fields): BrovikStaffMember => {
  const copy = fieldsOf(row.payload);
  return { ...copy, ...mapFields(member, row, copy) };
};

const timeOrNow = (field: string) =>
  filled<number>(field).change((time) => Number(time) || Date.now());

const memberRow = {
  business_uid: filled('businessUid', 'tailorUid'),
  tailor_uid: filled('tailorUid', 'businessUid'),
  staff_uid: filled('staffUid'),
  staff_name: filled('staffName', 'name').or(''),
  staff_phone: filled('staffPhone', 'phone').or(''),
  staff_email: filled('staffEmail', 'email').or(''),
  role: filled('role').or('staff'),
  department: filled('department').or('production'),
  skill_tags: listIn<string>('skillTags', 'skills'),
  active_jobs: filled('activeJobs').number(),
  completed_jobs: filled('completedJobs').number(),
  status: filled('status').or('active'),
  source: filled('source').or('brovik_staff'),
  created_at_ms: timeOrNow('createdAt'),
  updated_at_ms: timeOrNow('updatedAt'),
};

function newStaffId(fields: Fields): string {
  const { business_uid: business, staff_phone: staffPhone } = mapFields(memberRow, fields);
  return ['STAFF', business ?? 'BUSINESS', staffPhone || Date.now()].join('-');
}

function rowOf(fields: Fields): Fields {
  const id = String(fields.staffId || fields.id || newStaffId(fields));
  return { ...mapFields(memberRow, fields), id, staff_id: id, payload: fields };
}

/** What the server takes of the second state, if it was made from the first. */
export const changesOfMember = (before: BrovikStaffMember | null, after: Fields): string[] =>
  changesSince([before], after, rowOf, 'payload');

const upsertStaff = async (fields: Fields): Promise<BrovikStaffMember> =>
  // Two businesses may both have a "T1".
  memberOf(await saveRow(table, rowOf(fields), 'business_uid,id'));

export const upsertBrovikStaff = (id: string, fields: Fields = {}) =>
  upsertStaff({ ...fields, id: fields.id || id, staffId: fields.staffId || id });

/** By name. */
export async function listBrovikStaff(
  businessUid: string,
  limit = 300,
): Promise<BrovikStaffMember[]> {
  const either = { columns: ['business_uid', 'tailor_uid'], is: businessUid };
  return (await listRows(table, { either, sorted: ['staff_name'], limit })).map(memberOf);
}

export async function deleteBrovikStaff(businessUid: string, id: string): Promise<void> {
  if (!id.trim()) throw new Error('Staff id is required');
  await removeRow(table, { id: id.trim(), business_uid: businessUid });
}
