/*
 * Opens the same database twice with different rules and checks that the second version of a view
 * is the one in force.
 */
import { productSql } from '../../productSql';
import { Database } from '../database';
import { anotherOn, dropDatabase } from '../databases';
import { readSchema } from './schema';

test('changed rules replace the former ones on stored data', async () => {
  const address = anotherOn(process.env.TEST_SERVER_DATABASE ?? '');
  const { tables, rules } = readSchema(productSql);
  for (const version of [1, 2]) {
    const sql = `
      create view a_view as select ${version} as version;
      create view its_reader as select * from a_view`;
    // `its_reader` depends on `a_view`, so replacing the rules has to cope with views that build
    // on each other.
    const schema = { tables, rules: [...rules, { path: 'views.sql', sql }] };
    const database = await Database.open(address, schema);
    expect(await database.query('select * from its_reader')).toEqual([{ version }]);
    await database.close();
  }
  await dropDatabase(address);
}, 30_000);
