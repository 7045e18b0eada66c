import { failureOf } from '@/base/failure';
import { openMessages, shareText } from '@/platform/links/phoneApps';
import { isRefused } from '@/server/requestErrors';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { clientBook } from '../clients/book/clientBook';
import { changeOrder } from '../orders/changeOrder';
import { titleOf } from '../orders/orderFacts';
import { orderOf } from '../orders/orders';
import { showProforma } from '../orders/proformas';
import { formatAmount } from '../records/money/formatAmount';
import {
  type BrovikProformaInvoice,
  findProformaInvoice,
  noteHandedOn,
  sendProformaInvoice,
} from '../records/money/invoices';
import type { BrovikClient } from '../records/people/clients';
import { type BrovikOrder, getOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { business } from '../workspace/business/business';
import { isSamePhone } from '../workspace/business/phoneNumber';
import { slice } from '../workspace/slices';
import { runTask } from '../workspace/tasks';
import { createNotification } from '../workspace/telling/notifications';
import { sendBrovikPush } from '../workspace/telling/pushes';
import { writeIntoChat } from '../workspace/telling/writeIntoChat';
import type { Workspace } from '../workspace/workspace.types';
import { chargesOf } from './amounts';
import { outstandingOf } from './states';

export const proformaSending = slice(
  'proformaSending',
  () => ({
    /** What was written into a chat, until the server has answered. */
    sent: null as SentRequest | null,
  }),
  ['sent'],
);

/**
 * Whose invoice it is: by the account, then by the phone, where a mother pays for her child. A name finds
 * somebody only where one client alone bears it, and no phone number contradicts.
 */
export function resolveProformaClient(
  invoice: Pick<BrovikProformaInvoice, 'clientUid' | 'clientPhone' | 'clientName'>,
  clients: readonly Pick<BrovikClient, 'clientUid' | 'phone' | 'fullName'>[],
) {
  const uid = invoice.clientUid.trim();
  const phone = invoice.clientPhone.trim();
  const name = invoice.clientName.trim();
  const isNamed = (client: { fullName: string }) =>
    name !== '' && client.fullName.trim().toLowerCase() === name.toLowerCase();
  const namesakes = clients.filter(isNamed);
  const [namesake] = namesakes;
  // The book may have an account twice: as the business has written it, and as its handshake has entered it.
  const isCertain =
    new Set(namesakes.map((client) => client.clientUid || client)).size === 1 &&
    !(phone && namesake?.phone && !isSamePhone(namesake.phone, phone));
  const ofPhone = clients.filter((client) => isSamePhone(client.phone, phone));
  const match = uid
    ? clients.find((client) => client.clientUid === uid)
    : (ofPhone.find((client) => client.clientUid) ??
      ofPhone[0] ??
      (isCertain ? namesake : undefined));
  return {
    match,
    uid: uid || match?.clientUid || '',
    phone: match?.phone.trim() || phone,
    name: match?.fullName.trim() || name || 'Client',
  };
}

const clientOf = (workspace: Workspace, invoice: BrovikProformaInvoice) =>
  resolveProformaClient(invoice, clientBook.of(workspace).clients);

/** For other apps, where nothing but words arrives. */
export function buildProformaShareText(workspace: Workspace, invoice: BrovikProformaInvoice) {
  const { businessName } = business.of(workspace);
  return [
    businessName || invoice.businessName || 'Orvanta Brovik Manager',
    `PROFORMA INVOICE: ${invoice.piNo}`,
    `Client: ${invoice.clientName || 'Client'}`,
    `Order: ${invoice.orderSerialNo || '—'}`,
    ...chargesOf(invoice).map(({ label, amount }) => `${label}: ${formatAmount(amount)}`),
    `Amount Due: ${formatAmount(invoice.totalAmount)}`,
    `Deposit: ${formatAmount(invoice.paidAmount)}`,
    `Balance: ${formatAmount(invoice.balance)}`,
    'Please pay through Orvanta Cofra where available.',
  ].join('\n');
}

type Recipient = ReturnType<typeof resolveProformaClient>;

/** False if the two aren't contacts: then the client finds the invoice in the workspace alone. */
async function writeToClient(
  workspace: Workspace,
  { uid }: Recipient,
  invoice: BrovikProformaInvoice,
  text: string,
  messageId: string,
  now: number,
): Promise<boolean> {
  const { id, piNo, orderId, orderSerialNo, totalAmount, paidAmount, balance } = invoice;
  const order = orderOf(workspace, orderId);
  const garment = order ? titleOf(order) : invoice.garmentType;
  const facts = {
    piNo,
    orderId,
    orderSerialNo,
    totalAmount,
    depositPaid: paidAmount,
    balance,
    garment,
  };
  try {
    await writeIntoChat(workspace, uid, {
      id: messageId,
      messageId: `${id}-${now}`,
      type: 'brovik_proforma_invoice',
      text,
      metadata: { piId: id, ...facts, cofraReference: invoice.cofraReference },
      at: now,
    });
    return true;
  } catch (error) {
    if (!isRefused(error)) throw error;
    console.warn('[BrovikManagerNative] invoice not in the chat', error);
    return false;
  }
}

async function deliver(
  workspace: Workspace,
  { orderId }: BrovikProformaInvoice,
  client: Recipient,
) {
  const stored = await sendProformaInvoice(orderId, client.uid);
  showProforma(workspace, stored);
  const from = stored.businessName || business.of(workspace).businessName || 'Business';
  const text = `${from} sent you Proforma Invoice ${stored.piNo}.`;
  // Last, so that what stands in the chat can be paid.
  const { id, totalAmount, balance } = stored;
  const form = {
    kept: proformaSending.of(workspace).sent,
    keep: (message: SentRequest) => proformaSending.change(workspace, { sent: message }),
  };
  const isInChat = await sendOnce([client.uid, id, text, totalAmount, balance], form, (message) =>
    writeToClient(workspace, client, stored, text, message.id, Date.now()),
  );
  return { stored, from, number: stored.piNo, isInChat };
}

/** One invoice at a time. */
export const sendingTask = 'proforma';

const sendingFailure: [string, string] = ['Send Failed', 'Could not send the PI in-app.'];

/**
 * Sends the invoice to its client: into the chat, and to where it can be paid. Sending it again
 * reopens nothing that is paid.
 */
export async function sendProformaInApp(
  workspace: Workspace,
  shown: BrovikProformaInvoice,
): Promise<void> {
  const client = clientOf(workspace, shown);
  if (!client.uid) {
    workspaceAlert(
      workspace,
      'warning',
      'Business Handshake Required',
      'This client is not linked to the business inside Orvanta. Complete the Business Handshake or use SMS.',
    );
    return;
  }
  await runTask(workspace, sendingTask, sendingFailure, async () => {
    const { stored, from, number, isInChat } = await deliver(workspace, shown, client);
    proformaSending.change(workspace, { sent: null });
    const isPushed = await sendBrovikPush(client.uid, 'brovik-proforma-invoice', stored.id);
    await createNotification(workspace, {
      type: 'brovik_proforma_invoice',
      title: 'New Proforma Invoice',
      message: `${from} sent you Proforma Invoice ${number}.`,
      clientUid: client.uid,
      clientPhone: client.phone,
      clientName: client.name,
      sourceId: stored.id,
      action: { screen: 'clientInvoices', section: 'proforma', piId: stored.id, piNo: number },
      priority: 'high',
    });
    const notes = [
      `${number} was sent in-app to ${client.name}.`,
      !isInChat && 'You are not contacts, so it shows in their workspace and not in a chat.',
      !isPushed && 'Push alert could not be delivered, but the PI and Cofra request were saved.',
    ];
    workspaceAlert(workspace, 'success', 'PI Sent', notes.filter(Boolean).join(' '));
  });
}

export async function sendProformaBySms(
  workspace: Workspace,
  shown: BrovikProformaInvoice,
): Promise<void> {
  const number = clientOf(workspace, shown).phone.replace(/[^\d+]/g, '');
  if (!number) {
    workspaceAlert(
      workspace,
      'warning',
      'No Phone Number',
      'This client has no phone number saved in C/C or on this Proforma Invoice.',
    );
    return;
  }
  const text = buildProformaShareText(workspace, shown);
  try {
    await openMessages(number, text);
  } catch (error) {
    console.warn('[BrovikManagerNative] messages not opened', error);
    workspaceAlert(workspace, 'info', 'SMS Not Available', text);
    return;
  }
  await noteOnInvoice(workspace, shown);
}

/** Lets people choose the app that takes the invoice to the client. */
export async function shareProforma(
  workspace: Workspace,
  shown: BrovikProformaInvoice,
): Promise<void> {
  const text = buildProformaShareText(workspace, shown);
  try {
    await shareText(text);
  } catch {
    // No other app takes it, or the person has closed the choice.
    workspaceAlert(workspace, 'info', 'Proforma Invoice', text);
    return;
  }
  await noteOnInvoice(workspace, shown);
}

/** From now on the client owes it. */
async function noteOnInvoice(workspace: Workspace, shown: BrovikProformaInvoice): Promise<void> {
  if (shown.deliveryStatus === 'sent') return;
  try {
    await noteHandedOn(shown);
    const stored = await findProformaInvoice(shown.id);
    if (stored) showProforma(workspace, stored);
  } catch (error) {
    const { message } = failureOf(error, 'Share the invoice again later.');
    workspaceAlert(workspace, 'warning', 'Not Counted As Owed Yet', message);
  }
}

/** Cash, or a transfer to the business's own account, from a client who can't pay in Orvanta. */
export const isToBePaidOutside = (invoice: BrovikProformaInvoice): boolean =>
  !invoice.clientUid && outstandingOf(invoice) > 0;

export async function takeBalance(
  workspace: Workspace,
  { orderId, totalAmount, balance }: BrovikProformaInvoice,
): Promise<void> {
  const order = orderOf(workspace, orderId) ?? (await getOrder(orderId));
  if (!order) throw new Error('The order is gone.');
  await changeOrder(
    workspace,
    order,
    // The order may have a new price that this phone has heard of with the invoice alone.
    { depositPaid: totalAmount },
    { type: 'balance_paid', title: `Balance of ${formatAmount(balance)} paid` },
  );
}

/** The business has given the money back, or has noted it by mistake. */
export const takeBackPayment = (workspace: Workspace, order: BrovikOrder): Promise<boolean> =>
  changeOrder(
    workspace,
    order,
    { depositPaid: 0 },
    {
      type: 'payment_taken_back',
      title: `${formatAmount(order.depositPaid)} no longer counts as paid`,
    },
  );
