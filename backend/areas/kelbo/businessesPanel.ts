import { kelboPermissions } from '../../../contract/kelbo/acting';
import { type Backend, type DevPanel, type DevRow, Refusal } from '../area';

async function listPeople({ database }: Backend): Promise<DevRow[]> {
  const people = await database.query<{ id: string; name: string; businesses: string }>(
    `select person.id, display_name as name, (
       select string_agg(mandate.name || case when is_owner then '' else ' (representative)' end, ', ')
       from kelbo_mandates mandate where user_id = person.id
     ) as businesses
     from ov_users person order by created_at desc limit 100`,
  );
  return people.map(({ id, name, businesses }) => ({
    key: id,
    title: name || 'Without a name',
    details: businesses || 'acts for no business',
    actions: {
      found: { label: 'Give a business…', asks: 'Its name', example: 'Adunni Stitches' },
      appoint: {
        label: 'Name as representative…',
        asks: 'Business, and what they may not do',
        example: 'Okafor Logistics: offer.negotiate',
      },
      dismiss: { label: 'End representation…', asks: 'Business', example: 'Okafor Logistics' },
    },
  }));
}

async function found({ database }: Backend, userId: string, name: string): Promise<string> {
  if (!name.trim()) throw new Refusal(400, 'no_name', 'The business needs a name.');
  const [made] = await database.query<{ id: string }>(
    `insert into kelbo_businesses
       (owner_user_id, legal_name, trading_name, category, verification_level, decision, decided_at)
     values ($1, $2, $2, 'Services', 'business-verified', 'approved', now()) returning id`,
    [userId, name.trim()],
  );
  return made?.id ?? '';
}

async function businessNamed({ database }: Backend, name: string): Promise<string> {
  const [found] = await database.query<{ id: string }>(
    `select id from kelbo_businesses where lower($1) in (lower(trading_name), lower(legal_name))
     order by created_at desc limit 1`,
    [name.trim()],
  );
  if (!found) throw new Refusal(404, 'no_business', `There is no business “${name.trim()}”.`);
  return found.id;
}

async function appoint(backend: Backend, userId: string, text: string): Promise<void> {
  const [business = '', withheld = ''] = text.split(':');
  const refused = withheld.split(',').map((name) => name.trim());
  await backend.database.query(
    `insert into kelbo_representatives (business_id, user_id, actions) values ($1, $2, $3)
     on conflict (business_id, user_id) do update set actions = excluded.actions, status = 'active'`,
    [
      await businessNamed(backend, business),
      userId,
      kelboPermissions.filter((permission) => !refused.includes(permission)),
    ],
  );
}

const dismiss = async (backend: Backend, userId: string, business: string) =>
  backend.database.query(
    `update kelbo_representatives set status = 'ended' where user_id = $1 and business_id = $2`,
    [userId, await businessNamed(backend, business)],
  );

export const businessesPanel: DevPanel = {
  id: 'kelbo',
  title: 'Kelbo: who acts for which business',
  hint: 'Here you are the office: what you give is approved at once.',
  rows: listPeople,
  actions: { found, appoint, dismiss },
};
