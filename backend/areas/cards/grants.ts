/*
 * Keeps the grants by which an owner shows a business card to single contacts. Granting checks the
 * contact and the card's status before it writes a row, while taking back asks only for the
 * owner's card. Reading on the receiving side repeats the conditions in its own query, so a row in
 * the table isn't enough to show a card.
 */
import type { BcgCardRecord } from '../../../contract/cards/records';
import { Refusal } from '../area';
import { cardRecord, type Database, findCard } from './cardStore';

/** Neither has ended the relationship or blocks the other. */
export async function areContacts(database: Database, one: string, other: string) {
  const [answer] = await database.query<{ allowed: boolean }>(
    `select relationship_allows($1, $2, 'interaction') as allowed`,
    [one, other],
  );
  // No row or a null counts as no.
  return answer?.allowed ?? false;
}

export async function requireContact(database: Database, me: string, other: string) {
  if (await areContacts(database, me, other)) return;
  throw new Refusal(403, 'no_contact', 'Business cards can only be shared between contacts.');
}

export async function findPublished(database: Database, owner: string, id: string) {
  const card = await findCard(database, owner, id);
  if (card.status === 'published') return card;
  throw new Refusal(409, 'not_published', 'Only published cards can be shared internally.');
}

export async function grantCard(database: Database, owner: string, id: string, grantee: string) {
  await requireContact(database, owner, grantee);
  await findPublished(database, owner, id);
  // A second grant of the same card keeps one row and takes over the new row's granted_at, by
  // which findReceivedCard picks the latest.
  await database.query(
    `insert into bcg_card_grants (card_id, grantee_id) values ($1, $2)
     on conflict (card_id, grantee_id) do update set granted_at = excluded.granted_at`,
    [id, grantee],
  );
}

export async function revokeGrant(database: Database, owner: string, id: string, grantee: string) {
  await findCard(database, owner, id);
  // Contact isn't required here, so a grant can still be taken back once the relationship has
  // ended.
  await database.query('delete from bcg_card_grants where card_id = $1 and grantee_id = $2', [
    id,
    grantee,
  ]);
}

/** The card that the contact gave last, if it can still be seen. */
export async function findReceivedCard(
  database: Database,
  me: string,
  contact: string,
): Promise<BcgCardRecord> {
  // The filters come before the limit: if the card given last is archived, the one given before it
  // is the answer.
  const [card] = await database.query<BcgCardRecord>(
    `select ${cardRecord} from bcg_cards join bcg_card_grants on card_id = id
     where owner_id = $2 and grantee_id = $1 and status = 'published' and archived_at is null
       and relationship_allows($1, $2, 'interaction')
     order by granted_at desc limit 1`,
    [me, contact],
  );
  if (!card) throw new Refusal(404, 'no_card', 'This contact shares no business card with you.');
  return card;
}
