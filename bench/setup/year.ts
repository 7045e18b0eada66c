import { createHash, randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Client } from 'pg';

import { withClient } from '@/backend/hosted/databases';
import { runDevActionAt } from '@/backend/testing/devActions';
import { startOwnServer } from '@/backend/testing/ownServer';
import { createHostedClient, signUpPerson } from '@/backend/testing/server';

const statements = readFileSync(join(__dirname, 'year.sql'), 'utf8').split(/;\n/);

/** Of one of the others, counted from 1. */
const idOf = (person: number) =>
  createHash('md5')
    .update(`person ${person}`)
    .digest('hex')
    .replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');

/** A server after a year of so many people, with one person who has the same among any number. */
export async function openYear(people: number) {
  const { address, database, stop } = await startOwnServer();
  process.env.TEST_SERVER_ADDRESS = address;
  const me = await signUpPerson('Ann');
  await withClient(database, async (client) => {
    await client.query(
      `select set_config('bench.people', $1, false), set_config('bench.me', $2, false)`,
      [people, me.id],
    );
    // One by one, as what follows is planned by the sizes of what was there before.
    for (const statement of statements) await client.query(statement);
  });
  const ask = async (path: string, body?: object, token = me.token) => {
    const response = await fetch(`${address}/api${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`${path}: ${await response.text()}`);
    return response.json();
  };
  let last = people;
  const signIn = (person: number) =>
    runDevActionAt<string>(address, 'accounts/signInAgain', idOf(person));
  const client = createHostedClient(me.token);
  const idOfChat = async (type: 'direct' | 'group'): Promise<string> => {
    const chats = client.from('ov_conversations').select('id').eq('type', type).limit(1);
    return (await chats.single().throwOnError()).data.id;
  };
  const group = await idOfChat('group');
  const server = new Client({ connectionString: database });
  await server.connect();
  return {
    me,
    client,
    ask,
    /** The id of a conversation of hers. */
    chat: await idOfChat('direct'),
    group,
    contact: idOf(1),
    /** Something that the server does by itself. */
    runSql: (sql: string, values: unknown[] = []) => server.query(sql, values),
    /** Does something as one of the others, each time as another one. */
    askAsOther: async (path: string, body: object) => ask(path, body, await signIn(last--)),
    signIn,
    /** Writes to her group of thirty, to which the first of the others belong. */
    writeToGroup: (token: string) =>
      createHostedClient(token)
        .rpc('ov_group_send_message', {
          ...{ p_session_token: token, p_conversation_id: group, p_key_version: 1 },
          ...{ p_client_message_id: randomUUID(), p_encrypted_text: 'OV2.a.b' },
          ...{ p_message_type: 'text', p_metadata: {}, p_reply_to_message_id: null },
        })
        .throwOnError(),
    async stop() {
      await server.end();
      stop();
    },
  };
}

export type Year = Awaited<ReturnType<typeof openYear>>;
