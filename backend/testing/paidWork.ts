import type { Fields } from '@/base/fields';
import { askApi, type Person, runDevAction } from './server';
import type { Business, Client } from './workshops';

let asked = 0;

/**
 * An order on terms that the client has approved: ₦45,000 for the work, of which half comes early, and
 * ₦38,000 for fabric, which all does.
 */
export async function agreeOnOrder(
  client: Client,
  business: Business,
  more: Fields = {},
  otherTerms: Fields = {},
) {
  asked += 1;
  const id = `${client.id}-${asked}`;
  const sides = { fromUid: client.id, toUid: business.id };
  const request = { ...sides, title: 'Ivory Agbada', fabricSource: 'tailor' };
  await client.upsertBrovikJobRequest(id, request);
  const terms = {
    ...{ ...request, proposalVersion: 1, labourAmount: 45_000, fabricCost: 38_000 },
    ...{ labourWithdrawalPercent: 50, fabricWithdrawalPercent: 100, ...otherTerms },
  };
  const proposed = await business.upsertBrovikJobRequest(id, {
    ...terms,
    negotiationStatus: 'tailor_proposed',
  });
  await client.upsertBrovikJobRequest(id, { ...proposed, negotiationStatus: 'client_approved' });
  return business.upsertBrovikOrder(`BM-${id}`, {
    ...{ businessUid: business.id, jobRequestId: id, serialNo: `BM-${asked}`, status: 'pending' },
    ...{ subtotal: 45_000, fabricCost: 38_000, fabricSource: 'tailor', applyVat: true },
    ...{ totalAmount: 89_385, balance: 89_385, title: 'Ivory Agbada', clientName: 'Ada Obi' },
    policySnapshot: { policyVersion: 1, vatPercent: 7.5 },
    ...more,
  });
}

/** Registers the order's invoice in Cofra and sends it to the client. Returns the reference. */
export async function sendInvoice({ client, ...business }: Business, order: Fields) {
  const id = `PI-${order.id}`;
  const invoice = { orderId: order.id, businessUid: business.id, piNo: id, totalAmount: 1 };
  await business.upsertBrovikProformaInvoice(id, invoice);
  const { data } = await client
    .rpc('cofra_upsert_brovik_receivable', {
      p_reference: `VURE-${id}`,
      p_payload: { invoice_id: id, order_id: order.id, proforma_no: id, total: 1 },
    })
    .throwOnError();
  const sent = { status: 'sent_awaiting_payment' };
  await client.from('cofra_receivables').update(sent).eq('id', data.id).throwOnError();
  const visible = { ...invoice, deliveryStatus: 'sent', clientVisible: true };
  await business.upsertBrovikProformaInvoice(id, visible);
  return data.cofra_reference as string;
}

/** With so much in the wallet, in naira, the PIN 1234 and a bank account. */
export async function openWallet(person: Person, naira: number): Promise<string> {
  if (naira) await runDevAction('wallet/deposit', person.id, String(naira));
  await person.client.rpc('cofra_set_pin', { p_pin: '1234' }).throwOnError();
  const account = { bank: 'Zuma Bank', number: '0123456789' };
  const { reply } = await askApi('/wallet/accounts', { token: person.token, body: account });
  return (reply.account as Fields).id as string;
}

/** With the PIN of `openWallet`. */
export async function payInvoice({ id, client }: Person, reference: string, naira: number) {
  const permit = { p_pin: '1234', p_reference: reference, p_amount: naira * 100 };
  await client.rpc('cofra_confirm_pin', permit).throwOnError();
  const payment = { p_client_uid: id, p_cofra_reference: reference };
  await client.rpc('cofra_pay_brovik_receivable', payment).throwOnError();
}

/** All copies of the business's bills say what the ledger and its orders do. */
export async function checkBills({ id, client }: Person): Promise<void> {
  const { data } = await client.rpc('check_bills', { p_business: id }).throwOnError();
  expect(data).toEqual([]);
}
