/*
 * Holds the staff of a business and counts what each member has to do. `saveStaffProfile` turns
 * the form into a record and hands it to `saveRecord` with `staffChanges`, which says how a member
 * is sent, removed and mended after a refusal. `staffLoader` passes the server's list through
 * `withUnsent` before it replaces `staffProfiles`. Orders point to members by code, id or name, so
 * codes must stay unique: `newCode` makes them, `openProductionForStaff` passes them on, and
 * `workloadOf` looks for them.
 */
import { failureOf } from '@/base/failure';
import {
  type BrovikStaffMember,
  changesOfMember,
  deleteBrovikStaff,
  listBrovikStaff,
  upsertBrovikStaff,
} from '../records/people/staff';
import type { BrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { isBusiness, openTab } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { listIn, slice } from '../workspace/slices';
import { answersTo, removeRecord, saveRecord, withUnsent } from '../workspace/unsent';
import type { UnsentKind, Workspace } from '../workspace/workspace.types';

const emptyForm = { name: '', code: '', role: 'Tailor', phone: '' };

type BrovikStaffForm = typeof emptyForm;

/** The people who work for the business, by name. Who was just changed comes first until they load again. */
export const staff = slice(
  'staff',
  () => ({ staffProfiles: [] as BrovikStaffMember[], form: emptyForm }),
  ['staffProfiles', 'form'],
);

/** Who gets the orders whose "Assign" is pressed. */
export const assignment = slice('assignment', () => ({ tailorName: '', tailorId: '' }));

export const staffChanges: UnsentKind<BrovikStaffMember> = {
  name: 'staff',
  refusal: 'Staff not saved',
  nameOf: ({ name }) => name,
  list: listIn(staff, 'staffProfiles'),
  changesOf: changesOfMember,
  save: (_workspace, record) => upsertBrovikStaff(String(record.id), record),
  remove: ({ me }, id) => deleteBrovikStaff(me, id),
  // Another phone has given the code of a new member meanwhile.
  mended(workspace, refused) {
    // Only a record whose changed fields include its id gets a new code, used as its id too. An
    // existing member keeps theirs, since orders refer to it.
    const member = refused as BrovikStaffMember & { changedFields?: string[] };
    const code = newCode(Date.now(), staff.of(workspace).staffProfiles);
    return member.changedFields?.includes('id') ? { ...member, id: code, code } : member;
  },
};

export const staffLoader = loader({
  what: 'staff',
  // False for an account that isn't a business, which has no staff to load.
  inputs: (workspace) => isBusiness(workspace) && [],
  load: ({ me }) => listBrovikStaff(me),
  changes: answersTo(staffChanges),
  take: (workspace, loaded) =>
    staff.change(workspace, { staffProfiles: withUnsent(workspace, staffChanges, loaded) }),
  failure: 'Your staff could not be loaded.',
  // Narrows the watched rows to those of this business.
  watch: ({ me }) => ({ brovik_staff: `business_uid=eq.${me}` }),
});

export const editStaffForm = (workspace: Workspace, edits: Partial<BrovikStaffForm>): void =>
  staff.change(workspace, ({ form }) => ({ form: { ...form, ...edits } }));

/** The last five digits of the time, or the next free number: two people must not share their orders. */
function newCode(now: number, members: readonly BrovikStaffMember[]): string {
  // Ids count as taken too, because `workloadOf` matches an order's tailor id against both.
  const taken = new Set(members.flatMap(({ id, code }) => [id, code]));
  // At 1700000012345 the number is 12345, which gives `STAFF-12345`, or `STAFF-12346` if that is
  // taken. Small ones are padded, 42 to `STAFF-00042`; counting past 99999 goes on with six
  // digits.
  for (let number = now % 100_000; ; number += 1) {
    const code = `STAFF-${String(number).padStart(5, '0')}`;
    if (!taken.has(code)) return code;
  }
}

/** Tells why the server refuses a change. Returns whether it stands. */
async function hasSaved(
  workspace: Workspace,
  saving: Promise<unknown>,
  failure: string,
): Promise<boolean> {
  try {
    await saving;
    return true;
  } catch (error) {
    const { message } = failureOf(error, 'Please try again.');
    workspaceAlert(workspace, 'error', failure, message);
    return false;
  }
}

export async function saveStaffProfile(workspace: Workspace): Promise<void> {
  // The form is read before it is emptied, so the same object can be put back after a failure.
  const { form, staffProfiles } = staff.of(workspace);
  const name = form.name.trim();
  if (!name) return;
  const now = Date.now();
  const code = form.code.trim();
  const { me } = workspace;
  const phone = form.phone.trim();
  // A typed code serves as id as well. Without one, the id takes the full time and the code just
  // its last digits.
  const id = code || `STAFF-${now}`;
  // Looked up only if a code was typed; a blank one always means a new member, even if the name
  // exists already.
  const known = code ? staffProfiles.find((one) => [one.code, one.id].includes(code)) : undefined;
  // The order of the spread matters. A known member's id, code, creation time and other fields win
  // over the defaults above it, while the typed fields below win over the known ones. A phone
  // number left blank therefore clears the old one.
  const member: BrovikStaffMember = {
    id,
    code: code || newCode(now, staffProfiles),
    active: true,
    createdAt: now,
    businessUid: me,
    email: '',
    department: 'production',
    skills: [],
    activeJobs: 0,
    completedJobs: 0,
    status: 'active',
    // Typing somebody's code again changes them.
    ...known,
    name,
    role: form.role.trim() || 'Tailor',
    phone,
    updatedAt: now,
  };
  // Compares by identity: if nobody is known, nobody is filtered out. Below, a known member moves
  // to the front, while a new one isn't added by that line but left to `saveRecord`.
  const others = staffProfiles.filter((one) => one !== known);
  staff.change(workspace, { form: emptyForm, staffProfiles: known ? [known, ...others] : others });
  const saving = saveRecord(workspace, staffChanges, member);
  const isSaved = await hasSaved(workspace, saving, 'Save Failed');
  // Unless the next one is being typed by now.
  if (!isSaved && !staff.of(workspace).form.name) staff.change(workspace, { form });
}

export const removeStaffProfile = (workspace: Workspace, id: string): Promise<boolean> =>
  hasSaved(workspace, removeRecord(workspace, staffChanges, id), 'Remove Failed');

/** Leads to the production queue, where "Assign" now means this member. */
export function openProductionForStaff(workspace: Workspace, member: BrovikStaffMember): void {
  // Uses the code, or else the id, both of which `workloadOf` recognizes. It is set before the tab
  // opens, so the queue finds it there.
  assignment.change(workspace, {
    tailorName: member.name,
    tailorId: String(member.code || member.id),
  });
  openTab(workspace, 'production');
}

export interface Workload {
  total: number;
  active: number;
  ready: number;
  completed: number;
  /** In percent. */
  completionRate: number;
}

/** A member's orders are known by code, id or name. */
export function workloadOf(member: BrovikStaffMember, orders: readonly BrovikOrder[]): Workload {
  // Blank values are ruled out first, or unassigned orders would belong to a member whose code or
  // name is blank. An order that matches by id and by name still counts once.
  const own = orders.filter(
    ({ assignedTailorId, assignedTailorName }) =>
      (assignedTailorId !== '' && [member.code, member.id].includes(assignedTailorId)) ||
      (assignedTailorName !== '' && assignedTailorName === member.name),
  );
  const count = (status: string) => own.filter((order) => order.status === status).length;
  const completed = count('delivered');
  return {
    total: own.length,
    active: own.length - completed,
    ready: count('ready'),
    completed,
    completionRate: percent(completed, own.length),
  };
}

/**
 * Rounds to whole percents: 1 of 3 gives 33 and 2 of 3 gives 67. Without any orders it is 0
 * instead of NaN.
 */
export const percent = (part: number, whole: number): number =>
  whole ? Math.round((part / whole) * 100) : 0;
