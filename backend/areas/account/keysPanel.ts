/*
 * A panel that lists accounts with the state of their keys and changes that state directly in the
 * database. The rows offer actions by name, and the panel's `actions` carry out those names for
 * the row's user id. What a row offers depends on its state, so approving appears only while a
 * recovery is in review.
 */
import { type Backend, type DevPanel, type DevRow, perUser } from '../area';
import { createKey } from './accountKeys';
import { firstDayOfKeys } from './upgradeRoutes';

interface KeyRow {
  id: string;
  name: string;
  phone: string;
  hasKey: boolean;
  mustRecover: boolean;
  isInReview: boolean;
}

/**
 * The left join keeps accounts without a key in the list, which ends at the 100 newest.
 */
async function listKeys({ database }: Backend): Promise<DevRow[]> {
  const rows = await database.query<KeyRow>(
    `select person.id, person.display_name as name, person.phone,
       account_key.user_id is not null as "hasKey",
       coalesce(account_key.must_recover, false) as "mustRecover",
       exists (
         select from sign_in_recoveries recovery
         where recovery.user_id = person.id and recovery.status = 'in_review'
       ) as "isInReview"
     from ov_users person left join sign_in_keys account_key on account_key.user_id = person.id
     order by person.created_at desc limit 100`,
  );
  // A condition that is false leaves `false` behind: `filter` drops it from the details, and
  // spreading it adds no action.
  return rows.map(({ id, name, phone, hasKey, mustRecover, isInReview }) => ({
    key: id,
    title: name || 'Without a name',
    details: [
      phone,
      hasKey ? 'has a key' : 'has no key',
      mustRecover && 'has to recover it',
      isInReview && 'asks for a new one on an unknown phone',
    ]
      .filter(Boolean)
      .join(' · '),
    actions: {
      ...(isInReview && { approve: 'Approve the new key' }),
      ...(hasKey && !mustRecover && { distrust: 'Ask for recovery' }),
      age: 'Make it older than keys',
    },
  }));
}

/** For tests: the new key of an account that was not registered on a phone. */
async function issueKey({ database }: Backend, userId: string): Promise<string> {
  const { mak, digest } = await createKey();
  // Valid at once, without a verification or issuance token. An existing key is replaced and its
  // attempts start again from 0, but `must_recover` stays as it was.
  await database.query(
    `insert into sign_in_keys (user_id, digest) values ($1, $2)
     on conflict (user_id) do update set digest = excluded.digest, attempts = 0`,
    [userId, digest],
  );
  return mak;
}

/**
 * `age` deletes the key and dates the account one day before `firstDayOfKeys`. PostgreSQL runs the
 * delete in `with` although the update never reads from it.
 */
export const keysPanel: DevPanel = {
  id: 'keys',
  title: 'Account keys',
  hint: 'Decide on lost keys, and send accounts down the rarer ways to theirs.',
  rows: listKeys,
  actions: {
    issue: issueKey,
    approve: perUser(
      `update sign_in_recoveries set status = 'approved'
       where user_id = $1 and status = 'in_review'`,
    ),
    distrust: perUser(`update sign_in_keys set must_recover = true where user_id = $1`),
    age: perUser(
      `with lost as (delete from sign_in_keys where user_id = $1)
       update ov_users set created_at = date '${firstDayOfKeys}' - 1 where id = $1`,
    ),
  },
};
