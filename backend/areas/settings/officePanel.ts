/*
 * Lists the hundred newest people for a panel and lets the office write to one of them. Both
 * actions insert into official_messages through the same helper: a row with a role is an offer of
 * a post, a row with a null role is a plain message. The list reads the newest offer and its
 * answer back from that table, so an offer appears in the person's row at the next reading.
 */
import { inWords } from '../../../base/inWords';
import type { Backend, DevPanel, DevRow } from '../area';
import { timeCodeOf } from './timeCode';

interface PersonRow {
  id: string;
  name: string;
  isStaff: boolean;
  role: string | null;
  accepted: boolean | null;
}

async function listPeople({ database, vault }: Backend): Promise<DevRow[]> {
  // Both left joins keep people who are not on the staff or were never offered a post. The lateral
  // part skips messages without a role, so a later notice doesn't hide the last offer.
  const people = await database.query<PersonRow>(
    `select person.id, display_name as name, staff.uid is not null as "isStaff",
       posting.role, posting.accepted
     from ov_users person
     left join commander_users staff
       on staff.uid = person.id::text and commander_status = 'approved'
     left join lateral (
       select role, accepted from official_messages
       where user_id = person.id and role is not null order by created_at desc limit 1
     ) posting on true
     order by person.created_at desc limit 100`,
  );
  return people.map(({ id, name, isStaff, role, accepted }) => {
    // Null also occurs when there was no offer at all, but this text is used only beside a role.
    const answer = accepted === null ? 'no answer yet' : accepted ? 'accepted' : 'declined';
    // A missing role or staff entry leaves null or false here, which the filter below drops before
    // joining.
    const details = [
      role && `Offered the post ${role}: ${answer}`,
      isStaff && `staff code now: ${timeCodeOf(vault, id).code}`,
    ];
    return {
      key: id,
      title: name || 'Without a name',
      details: details.filter(Boolean).join(' · '),
      actions: {
        invite: { label: 'Offer a post…', asks: 'Role', example: 'support_admin' },
        notify: { label: 'Write…', asks: 'Message', example: 'The office is closed tomorrow.' },
      },
    };
  });
}

const send = (
  { database }: Backend,
  userId: string,
  { title, body, role }: { title: string; body: string; role: string | null },
) =>
  database.query(
    'insert into official_messages (user_id, title, body, role) values ($1, $2, $3, $4)',
    [userId, title, body, role],
  );

export const officePanel: DevPanel = {
  id: 'office',
  title: 'Official messages',
  hint: 'The office writes to people, and offers them posts on the staff.',
  rows: listPeople,
  actions: {
    invite: (backend, userId, role) =>
      send(backend, userId, {
        title: 'Staff posting',
        body: `Orvanta offers you the post "${inWords(role)}" on its staff.`,
        role,
      }),
    notify: (backend, userId, body) =>
      send(backend, userId, { title: 'Message from Orvanta', body, role: null }),
  },
};
