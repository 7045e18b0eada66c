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
  const sides = { senderUid: client.id, receiverUid: business.id };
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

/** Sends the order's invoice to the client. Returns the wallet's reference. */
export async function sendInvoice({ client }: Business, { id }: Fields): Promise<string> {
  const order = { p_order_id: id, p_client_uid: null };
  const { data } = await client.rpc('brovik_send_invoice', order).throwOnError();
  return data.metadata.cofraReference;
}

/** As phones of other makes do, which write invoices themselves. Returns what is stored. */
export async function writeInvoice(business: Person, orderId: unknown, more: Fields) {
  const row = { id: `PI-${orderId}`, order_id: orderId, tailor_uid: business.id, ...more };
  const { data } = await business.client
    .from('brovik_invoices')
    .upsert(row)
    .select()
    .single()
    .throwOnError();
  return data as Fields;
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
