/*
 * Gives the office a panel with a row for each listed person, from which that person can be given
 * a business, named as representative of one, put into its queues or dismissed. listPeople loads
 * the rows, and the key of a person's row is the user id that the handlers get. Handlers that take
 * a list read it as "Business: a, b" through namesIn, and businessNamed turns the typed name into
 * an id. Queues can be arranged only for an active representative, so appoint has to come before
 * arrange.
 */
import { kelboPermissions } from '../../../contract/kelbo/acting';
import { type Backend, type DevPanel, type DevRow, Refusal } from '../area';

const general = 'General';

/** Somebody's queues, to be read. The owner is in all. */
const queuesOfMandate = `(
  select ': ' || string_agg(queue, ', ') from (
    select '${general}' as queue from kelbo_representatives
    where id = representative_id and is_in_general_queue
    union all
    select department.name from kelbo_queue_members member
    join kelbo_departments department on department.id = department_id
    where member.representative_id = mandate.representative_id
  ) queues
)`;

async function listPeople({ database }: Backend): Promise<DevRow[]> {
  // Joining ': ' to a null list gives null in SQL, so a representative without queues falls
  // through to ', in no queue'. Somebody in the general queue and in Complaints is shown like
  // "Okafor Logistics (representative: General, Complaints)", an owner with the bare name of the
  // business. Whoever has no mandate gets null here, which personRow replaces with a text.
  const people = await database.query<{ id: string; name: string; businesses: string }>(
    `select person.id, display_name as name, (
       select string_agg(mandate.name || case when is_owner then ''
         else ' (representative' || coalesce(${queuesOfMandate}, ', in no queue') || ')' end, ', ')
       from kelbo_mandates mandate where user_id = person.id
     ) as businesses
     from ov_users person order by created_at desc limit 100`,
  );
  // This row stands for no person. Its action names the business in the typed text, which is why
  // price ignores the key.
  const currency = {
    key: 'currency',
    title: 'The currency in which a business quotes its prices',
    actions: {
      price: {
        label: 'Set it…',
        asks: 'Business, and its currency',
        example: 'Okafor Logistics: NGN',
      },
    },
  };
  return [currency, ...people.map(personRow)];
}

/**
 * The keys of these actions are the same as those of the handlers in businessesPanel, so rename
 * them together.
 */
function personRow({ id, name, businesses }: { id: string; name: string; businesses: string }) {
  return {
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
      arrange: {
        label: 'Put into queues…',
        asks: 'Business, and all queues in which they answer',
        example: `Okafor Logistics: ${general}, Complaints`,
      },
      dismiss: { label: 'End representation…', asks: 'Business', example: 'Okafor Logistics' },
    },
  };
}

/**
 * Both inserts are one statement, so a business can't be stored without its passport if the second
 * insert fails. The trimmed name serves as legal and as trading name.
 */
async function found({ database }: Backend, userId: string, name: string): Promise<string> {
  if (!name.trim()) throw new Refusal(400, 'no_name', 'The business needs a name.');
  const [made] = await database.query<{ id: string }>(
    `with business as (
       insert into kelbo_businesses
         (owner_user_id, legal_name, trading_name, category, verification_level, decision, decided_at)
       values ($1, $2, $2, 'Services', 'business-verified', 'approved', now()) returning id
     )
     insert into kelbo_passports (business_id) select id from business returning business_id as id`,
    [userId, name.trim()],
  );
  return made?.id ?? '';
}

/**
 * Case and outer spaces don't matter, and either the trading or the legal name may match. If
 * several businesses share a name, the one created last is taken.
 */
async function businessNamed({ database }: Backend, name: string): Promise<string> {
  const [found] = await database.query<{ id: string }>(
    `select id from kelbo_businesses where lower($1) in (lower(trading_name), lower(legal_name))
     order by created_at desc limit 1`,
    [name.trim()],
  );
  if (!found) throw new Refusal(404, 'no_business', `There is no business “${name.trim()}”.`);
  return found.id;
}

/**
 * The text lists what is forbidden, but the row stores what is allowed: "Okafor Logistics:
 * offer.negotiate" saves all of kelboPermissions except that one, and a name without a list saves
 * them all. Appointing somebody again replaces their permissions and makes an ended representation
 * active.
 */
async function appoint(backend: Backend, userId: string, text: string): Promise<void> {
  const [business, refused] = namesIn(text);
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

/** From "Okafor Logistics: General, Complaints". */
function namesIn(text: string): [business: string, others: string[]] {
  // Without a colon the list is empty, and blank entries are dropped: "Okafor Logistics: General,
  // , Complaints" gives General and Complaints. The business name is not trimmed here, because
  // businessNamed does that.
  const [business = '', others = ''] = text.split(':');
  return [business, others.split(',').flatMap((name) => name.trim() || [])];
}

/**
 * The typed list replaces the queues that the person had; it is not added to them.
 */
async function arrange(backend: Backend, userId: string, text: string): Promise<void> {
  const [business, queues] = namesIn(text);
  const businessId = await businessNamed(backend, business);
  const departments = await backend.database.query<{ id: string; name: string }>(
    'select id, name from kelbo_departments where business_id = $1',
    [businessId],
  );
  // Takes the typed queue first and then anything with a name, so that one comparison without
  // regard to case serves both departments and the general queue.
  const named =
    (queue: string) =>
    ({ name }: { name: string }) =>
      name.toLowerCase() === queue.toLowerCase();
  // The general queue is a flag on the representative and not a department, so it is taken out
  // before the lookup. The flag is set if that made the list shorter: from "General, Complaints"
  // one of two names is left, and 1 < 2 gives true.
  const others = queues.filter((queue) => !named(queue)({ name: general }));
  const unknown = others.find((queue) => !departments.some(named(queue)));
  // This comes before the first write, so a mistyped queue leaves the old arrangement as it was.
  if (unknown) throw new Refusal(404, 'no_queue', `The business has no queue “${unknown}”.`);
  // The delete and the insert both draw on the updated representative, so without an active one
  // nothing changes and no row comes back. They touch different departments: those outside the
  // list are left, those inside it are joined, and existing memberships are kept by the conflict
  // clause. An empty list removes all memberships, since "<> all" of nothing is true.
  const [arranged] = await backend.database.query(
    `with representative as (
       update kelbo_representatives set is_in_general_queue = $3
       where user_id = $1 and business_id = $2 and status = 'active' returning id
     ),
     left_queues as (
       delete from kelbo_queue_members using representative
       where representative_id = id and department_id <> all ($4)
     ),
     joined as (
       insert into kelbo_queue_members (representative_id, department_id)
       select id, unnest($4::uuid[]) from representative on conflict do nothing
     )
     select id from representative`,
    [
      userId,
      businessId,
      others.length < queues.length,
      departments
        .filter(({ name }) => others.some((queue) => named(queue)({ name })))
        .map(({ id }) => id),
    ],
  );
  if (!arranged) throw new Refusal(404, 'no_mandate', 'Name them as representative first.');
}

async function price(backend: Backend, _key: string, text: string): Promise<void> {
  const [business, [code = '']] = namesIn(text);
  // Only the first entry after the colon counts. A missing one becomes "" and fails here, as does
  // "ngn" in small letters.
  if (!/^[A-Z]{3}$/.test(code)) throw new Refusal(400, 'no_currency', 'Write it like this: NGN');
  await backend.database.query('update kelbo_businesses set finance_currency = $2 where id = $1', [
    await businessNamed(backend, business),
    code,
  ]);
}

/**
 * The whole text is the name of the business, without a list. The row stays with status 'ended',
 * so appoint can revive it later.
 */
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
  actions: { found, appoint, arrange, dismiss, price },
};
