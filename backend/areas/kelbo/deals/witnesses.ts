/*
 * Lets a witness list, read and sign the agreements for which both sides named them. Reading
 * starts from the invitations condition, so it yields nothing once either side names somebody
 * else. Signing reads the invitation, locks the deal, checks everything again on the locked state
 * and then records the witness. The answer is read anew afterwards, so it shows the stored result.
 */
import {
  type WitnessAgreement,
  type WitnessInvitation,
  witnessDetails,
  witnessList,
  witnessSign,
} from '../../../../contract/kelbo/agreements';
import { type Database, serviceRole } from '../../../hosted/database';
import { isUuid } from '../../fields';
import type { AnswerAction } from '../acting';
import {
  identityOf,
  isIndependent,
  isPaused,
  matchedWitnessOf,
  refuse,
  requireShown,
} from './agreementState';
import { acceptedOfferOf, type Deal, isSigned, lockDeal } from './deal';

/** The newest versions for which both sides want the same witness. */
const invitations = `kelbo_deals
  where "caseId" = any (array(
      select enquiry_id from kelbo_agreements agreement
      join kelbo_agreement_sides side on agreement_id = agreement.id
      where side.witness_id = as_uuid($1)
    ))
    and agreement #>> '{sides,buyer,witnessId}' = $1
    and agreement #>> '{sides,provider,witnessId}' = $1`;

/**
 * Both sides have to sign before the witness does, and a paused agreement waits.
 */
const canWitness = ({ agreement }: Deal): boolean =>
  agreement !== null && isSigned(agreement) && !agreement.witnessedAt && !isPaused(agreement);

function detailsOf(deal: Deal): WitnessAgreement {
  const { caseId, subject, agreement } = deal;
  const offer = acceptedOfferOf(deal);
  if (!agreement || !offer) throw notInvited();
  // A side that has not signed is left out, so this has between zero and two entries, the buyer
  // first.
  const signers = (['buyer', 'provider'] as const).flatMap((side) => {
    const { signerName, signedAt } = agreement.sides[side];
    return signedAt ? [{ side, name: signerName, signedAt }] : [];
  });
  return {
    caseId,
    subject,
    ...identityOf(agreement),
    terms: offer.terms,
    signers,
    witnessedAt: agreement.witnessedAt ?? '',
    canWitness: canWitness(deal),
  };
}

const notInvited = () => refuse('You are not the witness of this agreement any more.');

export function answerWitnesses(act: AnswerAction, database: Database): void {
  async function readInvitation(me: string, caseId: string): Promise<WitnessAgreement> {
    // Here $1 is the witness and $2 the case. A malformed id becomes null, which equals nothing in
    // SQL, so it ends as not invited instead of a failed query.
    const [deal] = await database.query<Deal>(`select * from ${invitations} and "caseId" = $2`, [
      me,
      isUuid(caseId) ? caseId : null,
    ]);
    if (!deal) throw notInvited();
    return detailsOf(deal);
  }

  act(witnessList, (_request, { me }) =>
    database.query<WitnessInvitation>(
      `select "caseId", subject, (agreement ->> 'version')::integer as "agreementVersion",
         agreement ->> 'witnessedAt' is not null as witnessed
       from ${invitations} order by "createdAt" desc`,
      [me],
    ),
  );
  act(witnessDetails, ({ caseId }, { me }) => readInvitation(me, caseId));
  act(witnessSign, async ({ caseId, ...shown }, { me }) => {
    await readInvitation(me, caseId);
    await database.as(serviceRole, async (transaction) => {
      // What was read before the transaction may be out of date, so the checks below use the deal
      // as it is under the lock. The rest of the request says which agreement the witness was
      // shown, and requireShown compares it with this one.
      const deal = await lockDeal(transaction, caseId);
      const agreement = requireShown(deal, shown);
      if (matchedWitnessOf(agreement) !== me) throw notInvited();
      // The answer to the first press was lost.
      if (agreement.witnessedAt) return;
      if (!canWitness(deal)) throw refuse('This agreement can’t be witnessed now.');
      // They may have joined one of the businesses since they were named.
      if (!(await isIndependent(transaction, deal, me))) {
        throw refuse('The witness has to be somebody who stands on neither side.');
      }
      // The witness's name is copied into the agreement, so a later change of display name leaves
      // it as it was. Somebody without a name gets an empty string.
      await transaction.query(
        `update kelbo_agreements set witnessed_at = now(), witness_id = $3,
           witness_name = coalesce((select display_name from ov_users where id = $3), '')
         where id = $1 and version = $2`,
        [agreement.id, agreement.version, me],
      );
    });
    return readInvitation(me, caseId);
  });
}
