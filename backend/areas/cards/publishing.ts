import { Refusal } from '../area';
import { type Database, findCard, outdated } from './cardStore';

/** Lets a draft be given to others. */
export async function publishCard(
  database: Database,
  owner: string,
  id: string,
  expectedVersion: unknown,
) {
  const { status } = await findCard(database, owner, id);
  if (status !== 'draft') throw new Refusal(409, 'no_draft', 'Only a draft can be published.');
  const published = await database.query(
    `update bcg_cards set status = 'published'
     where id = $1 and version = $2 and status = 'draft' returning id`,
    [id, expectedVersion],
  );
  if (!published.length) throw outdated();
  return findCard(database, owner, id);
}

/** Makes the card a draft again. Whoever could see it needs a new permission after that. */
export async function revokeCard(
  database: Database,
  owner: string,
  id: string,
  expectedVersion: unknown,
) {
  await findCard(database, owner, id);
  const revoked = await database.query(
    `with card as (
       update bcg_cards set status = 'draft'
       where id = $1 and version = $2 and status = 'published' returning id
     ), withdrawn as (
       delete from bcg_card_grants where card_id in (select id from card)
     )
     select id from card`,
    [id, expectedVersion],
  );
  if (!revoked.length) throw outdated();
  return findCard(database, owner, id);
}
