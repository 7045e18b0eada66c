/*
 * Gives the developers' panel a row for each try-on service, with its price and how its jobs went,
 * and an action that changes the price. The row's key is the service's key, which comes back to
 * the action with the typed text.
 */
import { type Backend, type DevPanel, type DevRow, Refusal } from '../../area';

interface Offered {
  key: string;
  price: number;
  done: number;
  failed: number;
  paid: number;
}

async function listServices({ database }: Backend): Promise<DevRow[]> {
  // The left join keeps a service that has no jobs yet. Its joined status is null, which passes
  // none of the filters, so its counts are 0.
  const services = await database.query<Offered>(
    `select key, total_amount::float as price,
       count(*) filter (where status = 'completed')::int as done,
       count(*) filter (where status = 'failed')::int as failed,
       count(*) filter (where status = 'completed' and credits_used > 0)::int as paid
     from tryon_services left join tamsel_render_jobs on service = key
     group by key`,
  );
  return services.map(({ key, price, done, failed, paid }) => ({
    key,
    title: `Price of a look with ${key.toUpperCase()}`,
    details: `₦${price} · ${done} made, ${paid} of them paid for, ${failed} failed`,
    actions: { set: { label: 'Change…', asks: '₦', example: String(price) } },
  }));
}

async function setPrice({ database }: Backend, key: string, text: string): Promise<void> {
  // `Number` would turn an empty text into 0 and make looks free, hence NaN. The negated
  // comparison below then refuses NaN along with negative numbers, which `price < 0` would not.
  const price = text ? Number(text) : NaN;
  if (!(price >= 0)) throw new Refusal(422, 'bad_value', 'This is not a possible price.');
  await database.query('update tryon_services set total_amount = $2 where key = $1', [key, price]);
}

export const tryOnPanel: DevPanel = {
  id: 'tailoring-looks',
  title: 'Trying garments on',
  hint: 'Here you are the office. At 0, looks are free.',
  rows: listServices,
  actions: { set: setPrice },
};
