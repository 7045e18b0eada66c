import type { Backend } from '../../area';

/** Tells the owners of businesses that the office has decided something about each. */
export async function tellOwners(
  { database, pushes }: Backend,
  businesses: readonly { id: string }[],
  title: string,
  words: string,
): Promise<void> {
  const owners = await database.query<{ owner: string; name: string }>(
    `select owner_user_id as owner, coalesce(nullif(trading_name, ''), legal_name) as name
     from kelbo_businesses where id = any ($1) and owner_user_id is not null`,
    [businesses.map(({ id }) => id)],
  );
  for (const { owner, name } of owners) {
    const push = { type: 'business_registration_policy_update', recipientUid: owner };
    await pushes.send(owner, { ...push, title, body: `${name}: ${words}` });
  }
}
