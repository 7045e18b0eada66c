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
import { frame, openTab } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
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

export const staffChanges: UnsentKind = {
  name: 'staff',
  refusal: 'Staff not saved',
  save: (_workspace, record) => upsertBrovikStaff(String(record.id), record),
  remove: ({ me }, id) => deleteBrovikStaff(me, id),
};

export const staffLoader = loader({
  what: 'staff',
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
  load: ({ me }) => listBrovikStaff(me),
  changes: answersTo(staffChanges),
  take: (workspace, loaded) =>
    staff.change(workspace, { staffProfiles: withUnsent(workspace, staffChanges, loaded) }),
  failure: 'Your staff could not be loaded.',
});

export const editStaffForm = (workspace: Workspace, edits: Partial<BrovikStaffForm>): void =>
  staff.change(workspace, ({ form }) => ({ form: { ...form, ...edits } }));

/** The last five digits of the time, or the next free number: two people must not share their orders. */
function newCode(now: number, members: readonly BrovikStaffMember[]): string {
  const taken = new Set(members.flatMap(({ id, code }) => [id, code]));
  for (let number = now % 100_000; ; number += 1) {
    const code = `STAFF-${String(number).padStart(5, '0')}`;
    if (!taken.has(code)) return code;
  }
}

/** Puts the member first, or takes them out. */
const withMember = (
  members: readonly BrovikStaffMember[],
  id: string,
  member?: BrovikStaffMember,
): BrovikStaffMember[] => [...(member ? [member] : []), ...members.filter((one) => one.id !== id)];

/** Shows the change at once, and takes it back if the server refuses it. Returns whether it stands. */
async function changeStaff(
  workspace: Workspace,
  id: string,
  member: BrovikStaffMember | undefined,
  failure: string,
): Promise<boolean> {
  const before = staff.of(workspace).staffProfiles.find((one) => one.id === id);
  const show = (shown?: BrovikStaffMember) =>
    staff.change(workspace, ({ staffProfiles }) => ({
      staffProfiles: withMember(staffProfiles, id, shown),
    }));
  show(member);
  try {
    await (member
      ? saveRecord(workspace, staffChanges, id, {
          ...member,
          changedFields: before && changesOfMember(before, member),
        })
      : removeRecord(workspace, staffChanges, id));
    return true;
  } catch (error) {
    show(before);
    const { message } = failureOf(error, 'Please try again.');
    workspaceAlert(workspace, 'error', failure, message);
    return false;
  }
}

export async function saveStaffProfile(workspace: Workspace): Promise<void> {
  const { form, staffProfiles } = staff.of(workspace);
  const name = form.name.trim();
  if (!name) return;
  const now = Date.now();
  const code = form.code.trim();
  const { me } = workspace;
  const phone = form.phone.trim();
  const id = code || `STAFF-${now}`;
  const member: BrovikStaffMember = {
    id,
    staffId: id,
    code: code || newCode(now, staffProfiles),
    active: true,
    createdAt: now,
    ownerUid: me,
    businessUid: me,
    tailorUid: me,
    staffUid: '',
    email: '',
    staffEmail: '',
    department: 'production',
    skills: [],
    skillTags: [],
    activeJobs: 0,
    completedJobs: 0,
    status: 'active',
    source: 'brovik_staff',
    // Typing somebody's code again changes them.
    ...staffProfiles.find((one) => one.id === id),
    name,
    staffName: name,
    role: form.role.trim() || 'Tailor',
    phone,
    staffPhone: phone,
    updatedAt: now,
  };
  staff.change(workspace, { form: emptyForm });
  const isSaved = await changeStaff(workspace, id, member, 'Save Failed');
  // Unless the next one is being typed by now.
  if (!isSaved && !staff.of(workspace).form.name) staff.change(workspace, { form });
}

export const removeStaffProfile = (workspace: Workspace, id: string): Promise<boolean> =>
  changeStaff(workspace, id, undefined, 'Remove Failed');

/** Leads to the production queue, where "Assign" now means this member. */
export function openProductionForStaff(workspace: Workspace, member: BrovikStaffMember): void {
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

export const percent = (part: number, whole: number): number =>
  whole ? Math.round((part / whole) * 100) : 0;
