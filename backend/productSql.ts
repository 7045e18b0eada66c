import { join } from 'node:path';

import { orderRules } from '../contract/tailoringOrders';

/** Phones follow them, too. */
const sharedRules = {
  path: 'contract/tailoringOrders.ts',
  sql: `create function order_rules() returns jsonb language sql immutable as $$ select $json$${JSON.stringify(orderRules)}$json$::jsonb $$`,
};

/** The tables and rules of the product. */
export const productSql = [join(__dirname, 'hosted/sql'), join(__dirname, 'areas'), sharedRules];

/** The tests' server also has tables with every kind of column, policy and foreign key. */
export const testsSql = [...productSql, join(__dirname, 'testing/conformance')];
