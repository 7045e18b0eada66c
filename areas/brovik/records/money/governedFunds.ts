/*
 * Lists the funds that the wallet governs for a business, and asks for them ahead of the handover.
 * Both ways run a server procedure instead of using the table functions, and what comes back
 * passes through governedReleaseOf or governedRequestOf, so callers get the same field types from
 * either. Releases and requests both carry cofra_reference, which is also what askForGovernedFunds
 * takes.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { listMyFunds, requestGovernedFunds } from '@/contract/wallet';
import { runProcedure } from '@/server/runProcedure';
import { withSecondTry } from '@/server/secondTry';
import { fieldsEach, filled, mapFields, type RecordOf } from '../mapping/choices';

const text = (name: string) => filled(name).text();
const amount = (name: string) => filled(name).number();
const state = (name: string) => text(name).change((word) => word.toLowerCase());

const release = {
  ...fieldsEach('id cofra_reference pi_reference cc_governance_status', text),
  ...fieldsEach('total_tailor_amount initial_access_amount approved_wallet_amount', amount),
  wallet_transfer_state: state('wallet_transfer_state'),
  /** The order that it is for. */
  orderId: filled('.orderId').text(),
};

/** What a client has paid, and how much of it is the business's. */
export type BrovikGovernedFundRelease = RecordOf<typeof release>;

/**
 * Only orderId is read from the metadata, handed over here as the extras; the other fields are
 * columns of the row.
 */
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
  // The call names no business, so the server has to tell from the caller whose funds are meant.
  const { releases, withdrawalRequests } = await runProcedure(listMyFunds, {});
  return {
    releases: releases.map((row) => governedReleaseOf(fieldsOf(row))),
    withdrawalRequests: withdrawalRequests.map((row) => governedRequestOf(fieldsOf(row))),
  };
}

export const askForGovernedFunds = async (
  cofraReference: string,
): Promise<BrovikGovernedWithdrawalRequest> => {
  // No amount is sent. What was asked for is known from requested_amount in the answer.
  const payment = { p_cofra_reference: cofraReference };
  const asked = await withSecondTry(() => runProcedure(requestGovernedFunds, payment));
  return governedRequestOf(fieldsOf(asked));
};
