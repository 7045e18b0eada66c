/*
 * Lets the office read and change the tailoring percentages and time limits, which sit in the
 * "default" row of one table. The settings map holds SQL for both ways: listSettings joins the
 * value texts into one select, and setPolicy puts a change text into an update. Some settings have
 * columns of their own, while the others lie inside JSON columns and get their SQL from inPolicy.
 */
import { type Backend, type DevPanel, type DevRow, Refusal } from '../../area';

/** What the office can set, with the place of each in the policies' row. */
const settings: Record<string, { title: string; value: string; change: string; unit: string }> = {
  vantic: {
    title: 'Vantic, on the tailor’s work',
    value: 'vantic_percent',
    change: 'vantic_percent = $1',
    unit: '%',
  },
  fgc: {
    title: 'FGC, on fabric that the tailor brings',
    value: 'fgc_percent',
    change: 'fgc_percent = $1, fgc_enabled = $1 > 0',
    unit: '%',
  },
  marketVantic: inPolicy('market_policy', '{vanticPercent}', 'Vantic, on garments of the market'),
  dgc: inPolicy('market_policy', '{dgcPercent}', 'DGC, on the delivery of such garments'),
  orderIssues: inPolicy(
    'dispute_return_policy',
    '{windows,orderIssueReportingHours}',
    'Time to report a problem with an order',
    ' hours',
  ),
  marketReturns: inPolicy(
    'dispute_return_policy',
    '{windows,marketReturnHours}',
    'Time to return a garment of the market',
    ' hours',
  ),
};

/**
 * The settings above call this before its declaration, which works because function declarations
 * are hoisted; a const arrow function would fail there.
 */
function inPolicy(column: string, path: string, title: string, unit = '%') {
  const value = `(${column} #>> '${path}')::numeric`;
  return {
    title,
    value,
    change: `${column} = jsonb_set(${column}, '${path}', to_jsonb($1))`,
    unit,
  };
}

async function listSettings({ database }: Backend): Promise<DevRow[]> {
  // The quotes around the key keep its capitals. Without them PostgreSQL would answer with
  // "marketvantic", and policy[key] would be undefined.
  const values = Object.entries(settings).map(([key, { value }]) => `${value}::float as "${key}"`);
  const [policy = {}] = await database.query<Record<string, number>>(
    `select ${values.join(', ')} from brovik_policies where id = 'default'`,
  );
  return Object.entries(settings).map(([key, { title, unit }]) => ({
    key,
    title,
    details: `${policy[key]}${unit}`,
    actions: { set: { label: 'Change…', asks: unit.trim(), example: String(policy[key]) } },
  }));
}

async function setPolicy({ database }: Backend, key: string, text: string): Promise<void> {
  const setting = settings[key];
  const value = Number(text);
  // Written as !(value >= 0) so that NaN, from text such as "abc", is refused too.
  if (!setting || !(value >= 0) || (key === 'vantic' && value === 0)) {
    throw new Refusal(422, 'bad_value', 'This is not a possible value.');
  }
  // The cast gives to_jsonb a parameter of known type, and replaceAll reaches both places in
  // "fgc_percent = $1, fgc_enabled = $1 > 0".
  await database.query(
    `update brovik_policies set ${setting.change.replaceAll('$1', '$1::numeric')} where id = 'default'`,
    [value],
  );
}

export const policiesPanel: DevPanel = {
  id: 'tailoring-policies',
  title: 'Tailoring policies',
  hint: 'Here you are the office. Orders keep to the policy that they were made under.',
  rows: listSettings,
  actions: { set: setPolicy },
};
