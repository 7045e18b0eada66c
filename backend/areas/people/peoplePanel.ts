/*
 * Lists up to a hundred people, newest first, for the developer panel and changes them in the
 * database. Verification is stored by exception: a row in `ov_unverified_users` takes it away, and
 * deleting that row gives it back. The rows offer only what fits their state, so `connect` and
 * `comeBack` exist as actions without appearing there.
 */
import { openSession } from '../account/session';
import { type Backend, type DevPanel, type DevRow, perUser } from '../area';

interface PersonRow {
  id: string;
  name: string;
  phone: string;
  isVerified: boolean;
  contacts: number;
}

async function listPeople({ database }: Backend): Promise<DevRow[]> {
  // A person may be on either side of a pair, so both id columns are searched. The cast turns the
  // bigint of `count` into an int.
  const people = await database.query<PersonRow>(
    `select id, display_name as name, phone,
       is_verified(id) as "isVerified",
       (select count(*) from ov_relationships
        where state = 'active' and person.id in (low_user_id, high_user_id))::int as contacts
     from ov_users person order by created_at desc limit 100`,
  );
  return people.map(({ id, name, phone, isVerified, contacts }) => ({
    key: id,
    title: name || 'Without a name',
    details: `${phone} · ${isVerified ? 'verified' : 'not verified'} · contacts: ${contacts}`,
    actions: {
      ...(isVerified ? { unverify: 'Take verification away' } : { verify: 'Verify' }),
      remove: 'Delete the account',
    },
  }));
}

/** Deletes the account, and registers the person again with the same number. */
async function comeBack({ database }: Backend, userId: string) {
  // The delete has to return name and phone, because the insert below needs them when the row is
  // gone.
  const [left] = await database.query<{ name: string; phone: string }>(
    'delete from ov_users where id = $1 returning display_name as name, phone',
    [userId],
  );
  const [person] = await database.query<{ id: string; phone: string }>(
    'insert into ov_users (display_name, phone) values ($1, $2) returning id, phone',
    [left?.name, left?.phone],
  );
  if (!person) throw new Error('The person could not be stored.');
  // The session belongs to the id from the insert, not to `userId`, whose row was deleted.
  const { token } = await openSession(database, person.id);
  return { ...person, token };
}

/**
 * `connect` puts the lower id first, so Ann with Ben and Ben with Ann give the same pair.
 */
export const peoplePanel: DevPanel = {
  id: 'people',
  title: 'People',
  hint: 'Who may send contact requests: everyone counts as verified until you say otherwise.',
  rows: listPeople,
  actions: {
    verify: perUser('delete from ov_unverified_users where user_id = $1'),
    unverify: perUser('insert into ov_unverified_users values ($1) on conflict do nothing'),
    /** For tests of what only contacts can do. */
    connect: ({ database }, userId, otherId) =>
      database.query(
        `insert into ov_relationships (low_user_id, high_user_id)
         values (least($1::uuid, $2::uuid), greatest($1::uuid, $2::uuid)) on conflict do nothing`,
        [userId, otherId],
      ),
    remove: perUser('delete from ov_users where id = $1'),
    comeBack,
  },
};
