import { type Fields, fieldsOf, firstText } from '@/base/fields';
import { listMyFunds, requestGovernedFunds } from '@/contract/wallet';
import { runProcedure } from '@/server/runProcedure';
import { withSecondTry } from '@/server/secondTry';
import { Choice, fieldsEach, filled, mapFields, type RecordOf } from '../mapping/choices';
import type { BrovikOrder } from '../work/orders';

const text = (name: string) => filled(name).text();
const amount = (name: string) => filled(name).number();
const state = (name: string) => text(name).change((word) => word.toLowerCase());

/** All that is said under these names: records of other times use different ones. */
const textsIn = (names: string) =>
  new Choice((row) =>
    names
      .split(' ')
      .map((name) => firstText(row, name))
      .filter(Boolean),
  );

const firstTextIn = (names: string) => textsIn(names).change((texts) => texts.slice(0, 1));

/** By what a release, an order and a payment may be found to belong together. */
const releaseLinks = {
  references: textsIn('cofra_reference'),
  receivables: textsIn('receivable_id'),
  invoices: textsIn('pi_reference'),
  jobs: textsIn('job_reference'),
};

const metadataLinks = {
  invoices: textsIn('piNo pi_no proformaNo proforma_no masterRef master_ref piId pi_id'),
  jobs: textsIn('orderId order_id orderSerialNo order_serial_no jobRef job_ref'),
};

const orderLinks = {
  references: textsIn('cofraReference cofra_reference'),
  receivables: textsIn(
    'receivableId receivable_id cofraReceivableId receivableReference receivable_reference',
  ),
  invoices: textsIn(
    'piNo pi_no proformaNo proforma_no masterRef master_ref piV2Id pi_v2_id piId pi_id',
  ),
  jobs: textsIn('jobRef job_ref serialNo serial_no orderId order_id id'),
};

/** In a payment of the order, only the first name that says something counts. */
const paymentLinks = {
  references: firstTextIn('cofraReference cofra_reference'),
  receivables: firstTextIn('receivableId receivable_id'),
  invoices: firstTextIn('piNo pi_no piId pi_id'),
  jobs: firstTextIn('jobRef job_ref orderId order_id'),
};

export type Links = RecordOf<typeof orderLinks>;

export const linksOfOrder = (order: BrovikOrder): Links => mapFields(orderLinks, order);

export const linksOfPayments = ({ cofraPayments }: BrovikOrder): Links[] =>
  cofraPayments.map((payment) => mapFields(paymentLinks, payment));

const orderReference = filled(
  'cofraReference',
  'cofra_reference',
  'receivableReference',
  'receivable_reference',
).text();

/** Under which the wallet knows the order's payment; "" if the order doesn't say it. */
export const cofraReferenceOf = (order: BrovikOrder): string => orderReference.find(order, {});

const release = {
  ...fieldsEach('id cofra_reference pi_reference cc_governance_status', text),
  ...fieldsEach('total_tailor_amount initial_access_amount approved_wallet_amount', amount),
  wallet_transfer_state: state('wallet_transfer_state'),
  /** The order that it is for, if the wallet knows it. */
  orderId: filled('.orderId', '.order_id').text(),
  links: new Choice((row) => mapFields(releaseLinks, row)),
  metadataLinks: new Choice((_row, copy) => mapFields(metadataLinks, copy)),
};

/** What a client has paid, and how much of it is the business's. */
export type BrovikGovernedFundRelease = RecordOf<typeof release>;

export const governedReleaseOf = (row: Fields): BrovikGovernedFundRelease =>
  mapFields(release, row, fieldsOf(row.metadata));

const request = {
  ...fieldsEach('id brovik_release_id cofra_reference request_reference', text),
  ...fieldsEach('cc_decision cc_decision_reason', text),
  request_state: state('request_state'),
  requested_amount: amount('requested_amount'),
};

/** What the business has asked for before the handover. */
export type BrovikGovernedWithdrawalRequest = RecordOf<typeof request>;

export const governedRequestOf = (row: Fields): BrovikGovernedWithdrawalRequest =>
  mapFields(request, row);

export async function listGovernedFunds() {
  const { releases, withdrawalRequests } = await runProcedure(listMyFunds, {});
  return {
    releases: releases.map((row) => governedReleaseOf(fieldsOf(row))),
    withdrawalRequests: withdrawalRequests.map((row) => governedRequestOf(fieldsOf(row))),
  };
}

export const askForGovernedFunds = async (
  cofraReference: string,
): Promise<BrovikGovernedWithdrawalRequest> => {
  const payment = { p_cofra_reference: cofraReference };
  const asked = await withSecondTry(() => runProcedure(requestGovernedFunds, payment));
  return governedRequestOf(fieldsOf(asked));
};
