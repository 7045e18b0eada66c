/*
 * Lets the owner of a biography claim ask contacts to confirm it, and lets those contacts list,
 * read and answer what they were asked. An invitation row links claim and verifier, and its
 * decision stays null until it is answered. Whatever a verifier does goes through the shared join,
 * which drops a claim as soon as it is no longer shown to that person.
 */
import * as paths from '../../../contract/biography/paths';
import { soughtConfirmations } from '../../../contract/biography/records';
import { isUuid } from '../../../contract/fields';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { noClaim } from './questionnaireRoutes';

interface Invitation {
  owner: string;
  statement: string;
  count: number;
  relationship: string;
  decision: string | null;
}

/** The owner may have hidden the claim since. */
const opened = `from ov_biography_invitations invitation
  join ov_biography_claims stored on stored.id = claim_id
  join ov_users person on person.id = stored.user_id
  join lateral claims_shown_to(verifier_id, person.id) claim on claim.id = claim_id`;

/** Contacts are asked whether a claim is true. */
export function answerAttestations(answer: Answer, { database, pushes }: Backend): void {
  answer(
    paths.inviteToAttest,
    async ({ id, verifierUserId: verifier, relationshipContext }, { me }) => {
      // Matching the owner as well makes somebody else's claim look the same as a missing one.
      const [asked] = await database.query<{ owner: string; isHidden: boolean }>(
        `select display_name as owner,
           sensitive or visibility = 'private' or withdrawn_at is not null as "isHidden"
         from ov_biography_claims claim join ov_users person on person.id = user_id
         where claim.id::text = $1 and user_id = $2`,
        [id, me],
      );
      if (!asked) throw noClaim();
      if (asked.isHidden) {
        const message = 'Only you can see this now. Change who can see it before you ask others.';
        throw new Refusal(409, 'hidden', message);
      }
      // Checked before the database is asked, so a malformed id gets the same refusal as a
      // stranger's.
      if (verifier === me || !isUuid(verifier)) throw notConnected();
      const [contact] = await database.query<{ isContact: boolean }>(
        'select relationship_refusal($1, $2) is null as "isContact"',
        [me, verifier],
      );
      // The function returns a reason for refusing, so null means that the two are connected.
      if (!contact?.isContact) throw notConnected();
      // Somebody who hasn't answered yet is reminded of the same invitation.
      const [invitation] = await database.query<{ id: string }>(
        `insert into ov_biography_invitations (claim_id, verifier_id, relationship_context)
         values ($1, $2, $3)
         on conflict (claim_id, verifier_id) where decision is null or decision = 'yes'
         do update set relationship_context = excluded.relationship_context
         where ov_biography_invitations.decision is null
         returning id`,
        [id, verifier, relationshipContext],
      );
      // No row comes back only when the conflicting invitation was decided with “yes”, as the
      // update skips it. An undecided one is updated and returned. Any other decision lies outside
      // the conflict rule, so the person can be asked anew with a fresh row.
      if (!invitation) {
        throw new Refusal(409, 'confirmed', 'This person has already confirmed it.');
      }
    },
  );

  answer(paths.openAttestations, async (_request, { me }) => ({
    invitations: await database.query<{
      id: string;
      owner_id: string;
      owner_name: string;
      statement: string;
    }>(
      `select invitation.id, person.id as owner_id, display_name as owner_name, claim.statement
       ${opened} where verifier_id = $1 and decision is null order by invitation.created_at desc`,
      [me],
    ),
  }));

  // Gives the same 404 for an unknown id, another person's invitation and a claim hidden since. It
  // returns answered invitations too, so callers have to look at the decision themselves.
  async function findInvitation(id: string, me: string): Promise<Invitation> {
    const [invitation] = await database.query<Invitation>(
      `select display_name as owner, claim.statement, attestation_count as count,
         relationship_context as relationship, decision
       ${opened} where invitation.id::text = $1 and verifier_id = $2`,
      [id, me],
    );
    if (!invitation) {
      throw new Refusal(404, 'no_invitation', 'This invitation is no longer open.');
    }
    return invitation;
  }

  const answered = () => new Refusal(409, 'answered', 'You have already answered this invitation.');

  answer(paths.readAttestation, async ({ id }, { me }) => {
    const { owner, statement, count, relationship, decision } = await findInvitation(id, me);
    if (decision) throw answered();
    // Capped, as more people may confirm than are sought: with three sought, a count of five reads
    // “3 of 3”.
    const progress = `${Math.min(count, soughtConfirmations)} of ${soughtConfirmations}`;
    return {
      owner: { display_name: owner },
      claim: { statement, attestation_progress: progress },
      invitation: { relationship_context: relationship },
    };
  });

  answer(paths.answerAttestation, async ({ id, decision }, { me }) => {
    // Called for its refusal alone: the update below checks neither the verifier nor whether the
    // claim is still shown.
    await findInvitation(id, me);
    // The same answer again: the reply to the first one got lost.
    const recorded = await database.query(
      `update ov_biography_invitations set decision = $2
       where id = $1 and coalesce(decision, $2) = $2 returning id`,
      [id, decision],
    );
    // The update tests and writes in one statement, so two different answers at once can't both be
    // recorded. After a “yes”, another “yes” matches the row again, but a “no” matches nothing and
    // ends here.
    if (!recorded.length) throw answered();
  });
}

/**
 * Shared by three cases: asking oneself, a malformed id and somebody who isn't a contact.
 */
const notConnected = () =>
  new Refusal(403, 'no_contact', 'Only your Orvanta contacts can confirm your story.');
