import { type Database, findCard, outdated } from './cardStore';

/** Lets the card be given to others. One that is published stays so: the first answer may have got lost. */
export async function publishCard(
  database: Database,
  owner: string,
  id: string,
  expectedVersion: unknown,
) {
  await findCard(database, owner, id);
  const published = await database.query(
    `update bcg_cards set status = 'published'
     where id = $1 and version = $2 returning id`,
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
       where id = $1 and version = $2 returning id
     ), withdrawn as (
       delete from bcg_card_grants where card_id in (select id from card)
     )
     select id from card`,
    [id, expectedVersion],
  );
  if (!revoked.length) throw outdated();
  return findCard(database, owner, id);
}
