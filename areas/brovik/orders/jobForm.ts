import { parseDay } from '@/base/dates';
import { type Fields, firstSet, isSame, textOf } from '@/base/fields';
import {
  attachDisputeReturnSnapshot,
  type BrovikOrderCharges,
  computeOrderCharges,
} from '../policies/charges';
import { type Policies, policies } from '../policies/policies';
import { amountIn, typedAmount } from '../records/money/formatAmount';
import { formatDayMonthYear } from '../records/work/orderDates';
import type { BrovikOrder } from '../records/work/orders';
import { noWish, wishOf } from '../records/work/wish';
import { business } from '../workspace/business/business';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';
import { completeOrder } from './orders';

const noFields = {
  ...noWish,
  /** A mark for the tailor alone. */
  garmentAccepted: false,
  /** Of the client book. "" for somebody who isn't in it. */
  selectedClientId: '',
  /** The account of that client, if there is one. */
  clientUid: '',
  clientName: '',
  clientPhone: '',
  description: '',
  /** Counts only if the tailor finds the fabric. */
  fabricCost: '',
  /** For the work alone. */
  agreedTotal: '',
  applyVat: true,
  /** DD/MM/YYYY */
  dueDate: '',
  fittingDate: '',
  priority: 'normal',
  deliveryMethod: 'pickup' as 'pickup' | 'delivery',
};

export type BrovikJobForm = typeof noFields;

const emptyForm = {
  ...noFields,
  /** The draft that the form has saved, and that "Open Order" opens. */
  savedDraftOrder: null as BrovikOrder | null,
  /** What an accepted request brings along. Its terms can't be changed while it is there. */
  acceptedOrderSeed: null as Partial<BrovikOrder> | null,
};

export type JobFormState = typeof emptyForm & { newJobFormOpen: boolean };

/** A job that is being taken. What was typed outlives a restart. */
export const jobForm = slice<JobFormState>(
  'jobForm',
  () => ({ ...emptyForm, newJobFormOpen: false }),
  Object.keys(emptyForm) as (keyof typeof emptyForm)[],
);

export const editJob = (workspace: Workspace, edits: Partial<BrovikJobForm>): void =>
  jobForm.change(workspace, edits);

/** Every field has its first value again, and the form is closed. */
export const resetJobForm = (workspace: Workspace): void =>
  jobForm.change(workspace, { ...emptyForm, newJobFormOpen: false });

/** Whether there is anything in the form that a new job would wipe out. */
export const hasUnfinishedJob = (form: JobFormState): boolean =>
  form.savedDraftOrder !== null ||
  form.acceptedOrderSeed !== null ||
  [form.clientName, form.description, form.garmentType, form.agreedTotal].some(Boolean);

export const openJobForm = (workspace: Workspace): void =>
  jobForm.change(workspace, { newJobFormOpen: true });

/** What was typed stays. */
export const closeJobForm = (workspace: Workspace): void =>
  jobForm.change(workspace, { newJobFormOpen: false });

/** Opens the form with what a client and the business have agreed on. */
export const carryRequest = (
  workspace: Workspace,
  acceptedOrderSeed: Partial<BrovikOrder>,
  fields: Partial<BrovikJobForm>,
): void =>
  jobForm.change(workspace, { ...emptyForm, ...fields, acceptedOrderSeed, newJobFormOpen: true });

/** Fills the form from a draft that was saved before, perhaps on another phone. */
export function takeUpDraft(workspace: Workspace, draft: BrovikOrder): void {
  jobForm.change(workspace, {
    ...emptyForm,
    savedDraftOrder: draft,
    newJobFormOpen: true,
    ...wishOf(draft),
    selectedClientId: draft.clientId,
    clientUid: draft.clientUid,
    clientName: draft.clientName,
    clientPhone: draft.clientPhone,
    description: draft.description,
    fabricCost: typedAmount(draft.fabricCost || null),
    agreedTotal: typedAmount(draft.subtotal || null),
    applyVat: draft.applyVat,
    dueDate: formatDayMonthYear(draft.dueDate),
    fittingDate: formatDayMonthYear(draft.fittingDate),
    priority: draft.priority,
    deliveryMethod: draft.deliveryMethod === 'delivery' ? 'delivery' : 'pickup',
  });
}

const baseOf = ({ savedDraftOrder, acceptedOrderSeed }: JobFormState): Partial<BrovikOrder> =>
  savedDraftOrder ?? acceptedOrderSeed ?? {};

const originOf = (form: JobFormState): string =>
  textOf(baseOf(form).transactionOrigin) || 'manual_client';

const isUnreadable = (typed: string) => typed.trim() !== '' && amountIn(typed) === null;

/** What the job costs as the form stands. Amounts that can't be read count as nothing. */
export const chargesOf = (rules: Policies, form: JobFormState): BrovikOrderCharges =>
  computeOrderCharges(rules, {
    subtotal: amountIn(form.agreedTotal) ?? 0,
    fabricCost: form.fabricSource === 'tailor' ? (amountIn(form.fabricCost) ?? 0) : 0,
    transactionOrigin: originOf(form),
    fabricSource: form.fabricSource,
    applyVat: form.applyVat,
  });

/** The first thing that is still missing, as a hint above the button. */
export function missingInJob(form: JobFormState): string {
  if (!form.selectedClientId && !form.clientName.trim()) return 'Select a client first';
  if (!form.description.trim()) return 'Add a style description';
  if (!((amountIn(form.agreedTotal) ?? 0) > 0)) {
    return form.acceptedOrderSeed
      ? 'Accepted pricing is missing from this job'
      : 'Enter the agreed total';
  }
  if (!form.dueDate.trim()) return 'Select the delivery date to continue';
  return '';
}

type JobProblem = [type: 'warning' | 'error', title: string, message: string];

/** Why the job can't be saved yet. */
export function jobProblem(rules: Policies, form: JobFormState): JobProblem | null {
  const [due, fitting] = [parseDay(form.dueDate), parseDay(form.fittingDate)];
  const { percent, basis } = rules.serviceChargePolicy;
  const isCharged = percent > 0 && basis === 'service_subtotal';
  const checks: [isWrong: boolean, ...JobProblem][] = [
    [!form.clientName.trim(), 'warning', 'Client Required', 'Select or enter a client.'],
    [
      !form.description.trim(),
      'warning',
      'Order Description',
      'Add the style or order description.',
    ],
    [!form.dueDate.trim(), 'warning', 'Delivery Date Required', 'Delivery Date is mandatory.'],
    [
      !((amountIn(form.agreedTotal) ?? 0) > 0),
      'warning',
      'Order Amount',
      'Enter a valid tailoring cost.',
    ],
    [
      form.fabricSource === 'tailor' && isUnreadable(form.fabricCost),
      'warning',
      'Order Amount',
      'Enter a valid fabric cost.',
    ],
    [!due, 'warning', 'Delivery Date', 'Select a valid Delivery Date.'],
    [
      form.fittingDate.trim() !== '' && !fitting,
      'warning',
      'Fitting Date',
      'Select a valid Fitting Date.',
    ],
    [
      Boolean(due && fitting && fitting > due),
      'warning',
      'Invalid Fitting Date',
      'Fitting Date cannot be later than Delivery Date.',
    ],
    [
      originOf(form) === 'orvanta_client' && !isCharged,
      'error',
      'CC-BM Policy Unavailable',
      'Payment cannot continue until the mandatory CC-BM VANTIC policy is available.',
    ],
  ];
  const [, ...problem] = checks.find(([isWrong]) => isWrong) ?? [false];
  return problem.length ? (problem as JobProblem) : null;
}

/** Whether somebody has typed something that would be lost with the form. */
export function hasUnsavedJob(workspace: Workspace): boolean {
  const form = jobForm.of(workspace);
  if (!form.savedDraftOrder) return hasUnfinishedJob(form);
  const names: (keyof BrovikOrder)[] = [
    ...['clientId', 'clientName', 'clientPhone', 'description', 'fabricCost', 'subtotal'],
    ...['applyVat', 'dueDate', 'fittingDate', 'priority', 'deliveryMethod'],
  ] as const;
  const typedIn = (order: BrovikOrder) => [wishOf(order), names.map((name) => order[name])];
  return !isSame(typedIn(buildOrderFromForm(workspace)), typedIn(form.savedDraftOrder));
}

/** The numbers of a job that is saved for the first time. The server counts on if one is taken. */
function newIds(now: number) {
  // Two businesses may take a job in the same millisecond.
  const random = Math.random().toFixed(4).slice(2);
  return { id: `${now}${random}`, serialNo: `BM-${String(now).slice(-6)}` };
}

/** The order that the form describes: new, or what it was made of with the form's values. */
export function buildOrderFromForm(workspace: Workspace): BrovikOrder {
  const form = jobForm.of(workspace);
  const rules = policies.of(workspace);
  const base = baseOf(form);
  const now = Date.now();
  const { policy, total, ...charges } = chargesOf(rules, form);
  return completeOrder({
    notifications: [],
    assignedTailorId: '',
    assignedTailorName: '',
    assignedAt: null,
    handoverStatus: 'production',
    packagingEvidenceId: null,
    createdAt: now,
    ...newIds(now),
    ...base,
    ...wishOf(form),
    businessName: business.of(workspace).businessName,
    clientId: form.selectedClientId || null,
    clientUid: form.clientUid || null,
    clientName: form.clientName.trim(),
    clientPhone: form.clientPhone.trim(),
    description: form.description.trim(),
    deliveryMethod: form.deliveryMethod,
    ...charges,
    applyVat: form.applyVat,
    vatEnabledForTransaction: form.applyVat,
    policySnapshot: attachDisputeReturnSnapshot(
      rules,
      policy,
      'order',
      firstSet<Fields | null>(base.policySnapshot, null),
    ),
    totalAmount: total,
    dueDate: form.dueDate.trim(),
    fittingDate: form.fittingDate.trim(),
    priority: form.priority,
    status: 'draft',
    updatedAt: now,
  });
}
