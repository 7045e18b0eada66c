import { join } from 'node:path';

/** The folders with the tables and rules of the product. */
export const productSql = [join(__dirname, 'hosted/sql'), join(__dirname, 'areas')];

/** The tests' server also has tables with every kind of column, policy and foreign key. */
export const testsSql = [...productSql, join(__dirname, 'testing/conformance')];
