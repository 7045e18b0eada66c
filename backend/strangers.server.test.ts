/*
 * Tests the database's row rules themselves, without going through the API. It reads the
 * permissive policies from the Postgres catalog, makes up a row in Ann's name for each, and
 * evaluates the condition as `anon` with Eve's session. Nothing is stored, as the rows exist only
 * within the query.
 */
import { escapeLiteral } from 'pg';

import { withClient } from './hosted/databases';
import { signUpPerson } from './testing/server';

/**
 * Sorted like the query's result, because `toEqual` compares the order as well.
 */
const forEverybody = [
  'brovik_business_garments',
  'brovik_business_profiles',
  'brovik_global_fabrics',
  'brovik_global_garments',
  'brovik_market_listings',
  'brovik_policies',
  'orvanta_global_settings',
];

/** Each row rule, with a row that names one person wherever it can. */
const rulesSql = `
  select polrelid::regclass::text as "table", relname as alias, polcmd = 'r' as "isForReading",
    coalesce(pg_get_expr(polqual, polrelid), pg_get_expr(polwithcheck, polrelid)) as condition,
    (
      select json_object_agg(attname, case
        when typcategory = 'A' then '[]'::json
        when typname in ('json', 'jsonb') then '{}'
        when typcategory = 'N' then '1'
        when typcategory = 'B' then 'true'
        when typcategory = 'D' then to_json(now())
        when attname = 'status' then '"active"'
        else to_json($1::text)
      end)
      from pg_attribute join pg_type on pg_type.oid = atttypid
      where attrelid = polrelid and attnum > 0 and not attisdropped
    ) as row
  from pg_policy join pg_class on pg_class.oid = polrelid
  -- The tests have tables of their own.
  where polpermissive and relname not in ('rooms', 'notes')
  order by "table"`;

interface Rule {
  table: string;
  alias: string;
  /**
   * Only true for policies on `select` alone. One for all commands counts as a change, so it may
   * not let strangers pass.
   */
  isForReading: boolean;
  condition: string;
  row: object;
}

test('strangers read what is for everybody, and change nothing', async () => {
  const [ann, eve] = [await signUpPerson('Ann'), await signUpPerson('Eve')];
  const passed: Rule[] = [];
  await withClient(process.env.TEST_SERVER_DATABASE ?? '', async (client) => {
    const { rows: rules } = await client.query<Rule>(rulesSql, [ann.id]);
    // `set` takes no parameters, so the headers have to be escaped into the statement.
    const headers = escapeLiteral(JSON.stringify({ 'x-orvanta-session': eve.token }));
    await client.query(`set role anon; set request.headers = ${headers}`);
    for (const rule of rules) {
      const { table, alias, condition, row } = rule;
      // Turns the JSON into a typed row under the table's own name, so that columns the condition
      // qualifies with that name are found.
      const source = `jsonb_populate_record(null::${table}, $1) as ${alias}`;
      const { rowCount } = await client.query(`select from ${source} where ${condition}`, [row]);
      if (rowCount) passed.push(rule);
    }
  });
  const tablesOf = (rules: Rule[]) => rules.map(({ table }) => table);
  expect(tablesOf(passed.filter(({ isForReading }) => isForReading))).toEqual(forEverybody);
  expect(tablesOf(passed.filter(({ isForReading }) => !isForReading))).toEqual([]);
});
