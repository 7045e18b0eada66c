/*
 * Loads the modules beside and below this one, collects the procedures they export, adds those for
 * groups, and compares each one's parameters with the database's answer.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';

import { createHostedClient } from '@/backend/testing/server';
import { groupProcedures } from './groupProcedures';
import type { Procedure, SqlParameters } from './procedures';

/**
 * `Object` turns null and undefined into an empty object, so any exported value can be tested.
 */
const isProcedure = (value: unknown): value is Procedure<SqlParameters, unknown> =>
  Object(value).parameters !== undefined;

const procedures = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
  .filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))
  .flatMap((name) => Object.values(require(join(__dirname, name))).filter(isProcedure))
  .concat(Object.entries(groupProcedures).map(([name, parameters]) => ({ name, parameters })));

test.each(procedures)(
  'the database has $name as the contract says',
  async ({ name, parameters }) => {
    const { data } = await createHostedClient().rpc('parameters_of', { p_function: name });
    expect(data).toEqual(parameters);
  },
);
