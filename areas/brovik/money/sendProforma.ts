import { openMessages } from '@/platform/links/phoneApps';
import { isRefused } from '@/server/requestErrors';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { clientBook } from '../clients/book/clientBook';
import { loadWhole, orderOf, showOrder } from '../orders/orders';
import { showProforma } from '../orders/proformas';
import { createCofraReceivable } from '../orders/receivables';
import { changeRow } from '../records/mapping/rows';
import { formatAmount } from '../records/money/formatAmount';
import { type BrovikProformaInvoice, upsertBrovikProformaInvoice } from '../records/money/invoices';
import { upsertClientCofraRequest } from '../records/money/paymentRequests';
import type { BrovikClient } from '../records/people/clients';
import { type BrovikOrder, changeBrovikOrder } from '../records/work/orders';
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
    `Deposit: ${formatAmount(invoice.depositPaid)}`,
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
  const { id, piNo, orderId, orderSerialNo, totalAmount, depositPaid, balance } = invoice;
  const facts = { piNo, orderId, orderSerialNo, totalAmount, depositPaid, balance };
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

/** A client who has joined Orvanta after the order was taken. */
async function linkOrder(workspace: Workspace, order: BrovikOrder | undefined, client: Recipient) {
  if (!order || order.clientUid) return order;
  const whole = order.isShort ? await loadWhole(workspace, order) : order;
  const linked = await changeBrovikOrder(whole, { clientUid: client.uid });
  showOrder(workspace, linked);
  return linked;
}

async function deliver(workspace: Workspace, shown: BrovikProformaInvoice, client: Recipient) {
  const now = Date.now();
  const isSent = shown.deliveryStatus === 'sent';
  const order = await linkOrder(workspace, orderOf(workspace, shown.orderId), client);
  const registered = await createCofraReceivable(
    workspace,
    {
      ...shown,
      clientUid: client.uid,
      clientPhone: client.phone,
      clientName: client.name,
      receiverUid: client.uid,
      businessName: shown.businessName || business.of(workspace).businessName,
      // What the client has already stays there, also if this fails halfway.
      ...(!isSent && { deliveryStatus: 'draft', clientVisible: false, sentInAppAt: null }),
    },
    order,
  );
  const receivableId = registered.cofraReceivableId;
  if (!receivableId) throw new Error('PI could not be registered in the client Cofra.');
  showProforma(workspace, registered);

  const number = registered.piNo;
  const from = registered.businessName || business.of(workspace).businessName || 'Business';
  const text = `${from} sent you Proforma Invoice ${number}.`;
  const isPaid = registered.balance <= 0;
  await changeRow('cofra_receivables', { id: receivableId }, { status: 'sent_awaiting_payment' });
  const sent = {
    ...registered,
    ...(!isPaid && {
      status: 'sent_awaiting_payment',
      lifecycleStatus: 'sent_awaiting_payment',
      financialStatus: 'awaiting_payment',
    }),
    deliveryStatus: 'sent',
    clientVisible: true,
    sentInAppAt: now,
    sentAt: now,
    updatedAt: now,
  };
  const stored = (await upsertBrovikProformaInvoice(registered.id, sent)) ?? registered;
  const requestId = `CFR-${registered.id}`;
  await upsertClientCofraRequest(client.uid, requestId, {
    id: requestId,
    requestNo: requestId,
    piId: registered.id,
    piNo: number,
    orderId: registered.orderId,
    orderSerialNo: registered.orderSerialNo,
    cofraReceivableId: receivableId,
    cofraReference: registered.cofraReference,
    masterRef: registered.masterRef,
    businessUid: workspace.me,
    tailorUid: workspace.me,
    businessName: from,
    clientName: client.name,
    currency: registered.currency,
    totalAmount: registered.totalAmount,
    paidAmount: registered.depositPaid,
    balance: registered.balance,
    createdAt: now,
  });
  showProforma(workspace, stored);

  // Last, so that what stands in the chat can be paid.
  const { id, totalAmount, balance } = registered;
  const form = {
    kept: proformaSending.of(workspace).sent,
    keep: (message: SentRequest) => proformaSending.change(workspace, { sent: message }),
  };
  const isInChat = await sendOnce([client.uid, id, text, totalAmount, balance], form, (message) =>
    writeToClient(workspace, client, registered, text, message.id, now),
  );
  return { stored, from, number, isInChat };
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
  }
}
