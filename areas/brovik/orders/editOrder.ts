import { parseDay } from '@/base/dates';
import { majorUnits, moneyOf } from '@/base/money';
import { amountIn, typedAmount } from '../records/money/formatAmount';
import { formatDayMonthYear } from '../records/work/orderDates';
import type { BrovikOrder } from '../records/work/orders';
import { isMarketPurchase } from '../requests/terms';
import { workspaceAlert } from '../workspace/alerts';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';
import { changeOrder } from './changeOrder';
import { orderOf } from './orders';
import { mustReopenFirst } from './statuses';

const noEdits = {
  description: '',
  /** DD/MM/YYYY */
  dueDate: '',
  fittingDate: '',
  priority: 'normal',
  /** The order's total, as typed. */
  amount: '',
};

const closed = {
  ...noEdits,
  /** Null while the form is closed. */
  editingOrderId: null as string | null,
  /** What the fields said when the form was opened. */
  opened: noEdits,
};

/** The form that changes an open order. What was typed stays until it has been saved. */
export const scheduleEditor = slice(
  'scheduleEditor',
  () => ({
    ...closed,
    /** What was typed for other orders and isn't saved yet, by the order's id. */
    left: {} as Readonly<Record<string, typeof closed>>,
  }),
  [...(Object.keys(closed) as (keyof typeof closed)[]), 'left'],
);

export function openScheduleEditor(workspace: Workspace, order: BrovikOrder): void {
  if (mustReopenFirst(workspace, order)) return;
  const opened = {
    description: order.description,
    dueDate: formatDayMonthYear(order.dueDate),
    fittingDate: formatDayMonthYear(order.fittingDate),
    priority: order.priority,
    amount: typedAmount(order.totalAmount || null),
  };
  scheduleEditor.change(workspace, ({ left, ...now }) => {
    if (now.editingOrderId === order.id) return {};
    const { [order.id]: earlier, ...others } = left;
    return {
      ...(earlier ?? { ...opened, opened, editingOrderId: order.id }),
      left: now.editingOrderId ? { ...others, [now.editingOrderId]: now } : others,
    };
  });
}

export const closeScheduleEditor = (workspace: Workspace): void =>
  scheduleEditor.change(workspace, closed);

type Problem = [title: string, message: string];

/** What is wrong with the days of an order, in the words of its form. */
function dateProblem(dueDate: string, fittingDate: string): Problem | null {
  const [due, fitting] = [parseDay(dueDate), parseDay(fittingDate)];
  if (!dueDate.trim()) return ['Delivery Date Required', 'Delivery Date is mandatory.'];
  if (!due) return ['Invalid Delivery Date', 'Enter Delivery Date in DD/MM/YYYY format.'];
  if (!fittingDate.trim()) return null;
  if (!fitting) return ['Invalid Fitting Date', 'Enter Fitting Date in DD/MM/YYYY format.'];
  if (fitting <= due) return null;
  return ['Invalid Fitting Date', 'Fitting Date cannot be later than Delivery Date.'];
}

/**
 * The charges that make up a new total. The fabric costs what it did; the work, its tax and its service
 * charge share the rest at the rates that the order has.
 */
export function chargesFor(order: BrovikOrder, total: number) {
  const { fabricCost, fgcAmount, vatPct, vanticPercent, depositPaid } = order;
  const forWork = total - fabricCost - fgcAmount;
  const toKobo = (amount: number) => majorUnits(moneyOf(amount.toFixed(6)));
  const subtotal = toKobo(forWork / (1 + (vatPct + vanticPercent) / 100));
  // One of the charges takes what rounding leaves, so that the parts add up. The server allows for that.
  const charges = toKobo(forWork - subtotal);
  const vanticAmount = vatPct ? toKobo((subtotal * vanticPercent) / 100) : charges;
  const vatAmount = toKobo(charges - vanticAmount);
  const balance = toKobo(Math.max(total - depositPaid, 0));
  return {
    subtotal,
    vatAmount,
    vanticAmount,
    grossAmount: toKobo(subtotal + fabricCost + vatAmount),
    totalAmount: total,
    balance,
  };
}

function amountProblem(workspace: Workspace, order: BrovikOrder, typed: string): Problem | null {
  const total = amountIn(typed);
  if (total === null) return ['Order Amount', 'Enter the total as an amount, such as 25,000.'];
  if (total === order.totalAmount) return null;
  if (isMarketPurchase(order)) {
    return ['Order Amount', 'The buyer has agreed to the price of this garment, so it stays.'];
  }
  if (order.paidAmount > 0) {
    return [
      'Order Amount',
      'The client has paid a part of this order already, so its total stays as it is.',
    ];
  }
  if (total <= order.fabricCost + order.fgcAmount) {
    return ['Order Amount', 'The total must be more than the fabric costs.'];
  }
  return null;
}

/** Returns whether the changes stand. Another phone may have changed what wasn't edited here. */
export async function saveOrderSchedule(workspace: Workspace): Promise<boolean> {
  const { editingOrderId, opened, ...edits } = scheduleEditor.of(workspace);
  const order = editingOrderId && orderOf(workspace, editingOrderId);
  // Another phone may have ended it since the form was opened.
  if (!order || mustReopenFirst(workspace, order)) return false;
  const isEdited = (name: keyof typeof opened) => edits[name].trim() !== opened[name].trim();
  const problem =
    dateProblem(edits.dueDate, edits.fittingDate) ??
    (isEdited('amount') ? amountProblem(workspace, order, edits.amount) : null);
  if (problem) {
    workspaceAlert(workspace, 'warning', ...problem);
    return false;
  }
  const total = amountIn(edits.amount) ?? 0;
  const hasNewTotal = isEdited('amount') && total !== order.totalAmount;
  const description = edits.description.trim();
  const isSaved = await changeOrder(
    workspace,
    order,
    {
      ...(hasNewTotal && chargesFor(order, total)),
      ...(isEdited('description') && { description }),
      ...(isEdited('dueDate') && { dueDate: edits.dueDate.trim() }),
      ...(isEdited('fittingDate') && { fittingDate: edits.fittingDate.trim() }),
      ...(isEdited('priority') && { priority: edits.priority }),
    },
    {
      type: 'order_edited',
      title: 'Order updated',
      details: { message: 'Order details were edited' },
    },
  );
  // The client may have got the invoice meanwhile.
  const hasTotal = !hasNewTotal || orderOf(workspace, order.id)?.totalAmount === total;
  if (isSaved && hasTotal) closeScheduleEditor(workspace);
  return isSaved && hasTotal;
}
