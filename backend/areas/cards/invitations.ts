/*
 * Ties invitations to a card and lists them, each time asking findCard first, because the queries
 * on bcg_card_invitations go by card id alone.
 */
import type { BcgInvitationAssociation } from '../../../contract/cards/records';
import { isoTime } from '../account/session';
import { Refusal } from '../area';
import { type Database, findCard } from './cardStore';

/** The newest first. */
export async function listInvitations(database: Database, owner: string, cardId: string) {
  await findCard(database, owner, cardId);
  return database.query<BcgInvitationAssociation>(
    `select invitation_id as "invitationId", ${isoTime('linked_at')} as "linkedAt"
     from bcg_card_invitations where card_id = $1 order by linked_at desc`,
    [cardId],
  );
}

export async function linkInvitation(
  database: Database,
  owner: string,
  cardId: string,
  invitationId: string,
): Promise<void> {
  await findCard(database, owner, cardId);
  // It selects no columns, since only the number of rows matters: none means that the owner didn't
  // send this invitation.
  const own = await database.query(
    'select from orvanta_invitations where id = $1 and inviter_uid = $2',
    [invitationId, owner],
  );
  if (!own.length) throw new Refusal(404, 'no_invitation', 'This invitation was not found.');
  // A pair that is already there stays untouched, and so does its place in the list.
  await database.query('insert into bcg_card_invitations values ($1, $2) on conflict do nothing', [
    cardId,
    invitationId,
  ]);
}
