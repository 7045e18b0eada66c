import { formatMoney, minorUnits } from '../../../base/money';
import { type Backend, type DevPanel, perUser } from '../area';

interface HeldRow {
  id: string;
  held: number;
  business: string;
  client: string;
  number: string;
}

async function listHeld({ database }: Backend) {
  const rows = await database.query<HeldRow>(
    `select id, held, tailor_name as business, client_name as client, proforma_no as number
     from (select *, balance_of('held:' || id) as held from cofra_receivables) receivable
     where status = 'paid_funds_governed' and held > 0
     order by updated_at desc limit 50`,
  );
  return rows.map(({ id, held, business, client, number }) => ({
    key: id,
    title: `${formatMoney(minorUnits(held))} for ${business}`,
    details: [client, number].filter(Boolean).join(' · '),
    actions: { release: 'Release', giveBack: 'Give back' },
  }));
}

export const heldMoneyPanel: DevPanel = {
  id: 'heldMoney',
  title: 'Held payments',
  hint: 'Clients’ money waits here until they confirm the receipt. Here you are the staff who decide where nobody does, or where a case ends with a refund.',
  rows: listHeld,
  actions: {
    release: perUser('select release_payment($1)'),
    giveBack: perUser('select return_payment($1)'),
  },
};
