import { randomUUID } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';
import { Client } from 'pg';

/** Quotes the name of a table, column or type for SQL. */
export const quoteName = (name: string) => `"${name.replaceAll('"', '""')}"`;

/** Uses a connection of its own, without the time limit that others have. */
export async function withClient<Result>(
  address: string,
  work: (client: Client) => Promise<Result>,
): Promise<Result> {
  const client = new Client({ connectionString: address });
  await client.connect();
  try {
    return await work(client);
  } finally {
    await client.end();
  }
}

const nameIn = (address: string) => decodeURIComponent(new URL(address).pathname.slice(1));

function addressOf(server: string, name: string): string {
  const address = new URL(server);
  address.pathname = name;
  return address.href;
}

/** Runs a statement on the server that this address names, but not in the database. */
const administer = (address: string, sql: string) =>
  withClient(addressOf(address, 'postgres'), (client) => client.query(sql));

export async function createIfMissing(address: string): Promise<void> {
  try {
    await withClient(address, async () => {});
  } catch (error) {
    // 3D000: there is no such database.
    if ((error as { code?: string }).code !== '3D000') throw error;
    await administer(address, `create database ${quoteName(nameIn(address))} template template0`);
  }
}

/** In milliseconds: a server that was just stopped may take so long to leave. */
const patience = 3000;

/**
 * Keeps other servers away, as two would take changes away from each other's phones. It ends with the returned
 * connection, also if the server is killed.
 */
export async function claimDatabase(address: string): Promise<Client> {
  const client = new Client({ connectionString: address });
  client.on('error', () => {});
  await client.connect();
  const end = Date.now() + patience;
  for (;;) {
    const claim = `select pg_try_advisory_lock(hashtext('orvanta server')) as "isOurs"`;
    if ((await client.query<{ isOurs: boolean }>(claim)).rows[0]?.isOurs) return client;
    if (Date.now() > end) break;
    await setTimeout(200);
  }
  await client.end();
  throw new Error('Another server is using this database. Stop that one first.');
}

export async function dropDatabase(address: string): Promise<void> {
  await administer(address, `drop database if exists ${quoteName(nameIn(address))} with (force)`);
}

/** The address of a new database on the same server, which is created when it is opened. */
export const anotherOn = (address: string) => addressOf(address, `orvanta_${randomUUID()}`);

/** Nobody may be connected to the original. */
export async function copyDatabase(original: string): Promise<string> {
  const copy = anotherOn(original);
  const names = [copy, original].map((address) => quoteName(nameIn(address)));
  await administer(original, `create database ${names.join(' template ')}`);
  return copy;
}
