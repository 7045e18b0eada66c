/*
 * Tests the database layer against a real PostgreSQL database: bringing older data up to date,
 * recovering lost connections and keeping a second server out. The tests share one temporary data
 * directory, opened before them and released after the last. A database may be used by one server
 * at a time, so each test has to close what it opened or the next one can't get in.
 */
import assert from 'node:assert/strict';
import { EventEmitter, once } from 'node:events';
import { after, before, test } from 'node:test';

import { type DataDirectory, openTemporaryData } from '../backend/dataDirectory';
import { Database } from '../backend/hosted/database';
import { anotherOn } from '../backend/hosted/databases';
import { readSchema, type Schema } from '../backend/hosted/schema/schema';
import { productSql } from '../backend/productSql';

/** Lists everything in a schema, one line each. */
const describeSql = `
  select concat_ws(' ', attrelid::regclass, attname, format_type(atttypid, atttypmod), attnotnull,
    pg_get_expr(adbin, adrelid)) as line
  from pg_attribute left join pg_attrdef on adrelid = attrelid and adnum = attnum
  where attnum > 0 and attrelid in (select oid from pg_class where relkind in ('r', 'v'))
  union all select concat_ws(' ', oid::regclass, relkind, relrowsecurity, array(
    select acl::text from unnest(relacl) acl order by acl::text
  )) from pg_class where relnamespace <> 'pg_toast'::regnamespace
  union all select indexdef from pg_indexes where schemaname <> 'pg_toast'
  union all select concat(conrelid::regclass, conname, pg_get_constraintdef(oid)) from pg_constraint
  union all select policies::text from pg_policies policies
  union all select pg_get_triggerdef(oid) from pg_trigger where not tgisinternal
  union all select published::text from pg_publication_tables published
  union all select concat(pg_get_functiondef(oid), proacl) from pg_proc
    where prokind = 'f' and pronamespace::regnamespace::text !~ '^pg_'
  union all select name || checksum from migrations.applied`;

/**
 * Closes the database as well, so the caller can't use it afterwards. The rows are sorted here,
 * because the parts of the query come without an order and two equal schemas could otherwise
 * differ.
 */
async function describe(database: Database): Promise<string[]> {
  const rows = await database.query<{ line: string }>(describeSql);
  await database.close();
  return rows.map(({ line }) => line).sort();
}

let data: DataDirectory;
before(async () => {
  data = await openTemporaryData();
});
after(() => data.release());

test('data of an earlier version ends up with the same schema as new data', async () => {
  const schema = readSchema(productSql);
  // Leftovers that an update has to clear away. Some depend on each other: the policy uses
  // forgotten() and the trigger uses touch(), and PostgreSQL refuses to drop a function that is
  // still in use. A revoked right and an added publication table are changes that a comparison of
  // tables alone would miss.
  const formerRules = `
    create function user_id_of(token text) returns uuid language sql as 'select null::uuid';
    create function forgotten() returns int language sql as 'select 1';
    create view all_people as select * from ov_users;
    create policy "everyone reads everything" on ov_messages using (forgotten() = 1);
    create function touch() returns trigger language plpgsql as 'begin return new; end';
    create trigger touch before update on ov_users for each row execute function touch();
    revoke select on ov_users from anon;
    alter publication supabase_realtime add table ov_sessions;
  `;
  // Has the first 21 entries of the tables and the rules of the first product part, so opening
  // with the full schema has to add the rest.
  const earlier: Schema = {
    tables: schema.tables.slice(0, 21),
    rules: [...readSchema(productSql.slice(0, 1)).rules, { path: 'former.sql', sql: formerRules }],
  };
  const former = await Database.open(data.database, earlier);
  await former.query(`insert into ov_users (display_name) values ('Ann')`);
  // Closed before the same database is opened with the current schema, as a second opening would
  // be kept out.
  await former.close();

  const current = await Database.open(data.database, schema);
  // Selects no columns at all; PostgreSQL still returns one empty row per match, and the number of
  // rows is all that counts. Ann has to survive the update.
  const kept = await current.query(`select from ov_users where display_name = 'Ann'`);
  assert.equal(kept.length, 1);
  const fresh = await Database.open(anotherOn(data.database), schema);
  // Compares the updated database with one that had the full schema from the start.
  assert.deepEqual(await describe(current), await describe(fresh));
});

test('a lost connection is replaced, also the one that listens', async () => {
  const database = await Database.open(data.database, readSchema(productSql));
  const notices = new EventEmitter();
  await database.listen('news', () => notices.emit('notice'));
  // Leaves out the connection that asks, so the query that ends the others still gets its answer.
  const others =
    'from pg_stat_activity where pid <> pg_backend_pid() and datname = current_database()';
  // Waiting begins before the connections are ended, or the notice could pass unheard. Nobody has
  // sent one at this point: the listener is called once it is connected again, as news may have
  // been missed meanwhile.
  const isListening = once(notices, 'notice');
  await database.query(`select pg_terminate_backend(pid) ${others}`);
  await isListening;
  // A promise from once settles a single time, so the real notification needs a new one, again
  // made before it is sent.
  const heard = once(notices, 'notice');
  await database.query('notify news');
  await heard;
  await database.close();
});

test('a second server keeps away from the database until the first one has gone', async () => {
  const open = () => Database.open(data.database, readSchema(productSql));
  const first = await open();
  await assert.rejects(open, /Another server is using this database/);
  // Started while the first server is still there and not awaited yet. Opening has to keep trying
  // for a while, so that it succeeds once the first one closes. Awaiting it before the close would
  // end in the refusal above.
  const next = open();
  await first.close();
  await (await next).close();
});
