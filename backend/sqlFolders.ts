import { join } from 'node:path';

/** Where the tables and rules of the product lie. */
export const productSql = [join(__dirname, 'hosted/sql'), join(__dirname, 'areas')];

/** The tests' server has an area more, with each kind of column, rule and link. */
export const testsSql = [...productSql, join(__dirname, 'testing/conformance')];
