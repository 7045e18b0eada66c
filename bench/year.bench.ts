/*
 * Times the same requests in a small and in a large set of data, opened with 300 and 30,000, and
 * reports how much slower the large one answers. A request is a function of the year it runs in,
 * which is what lets one table serve both. Two more rows stay within the large year: members who
 * write at once against the same members in turn, and the search for a business's pictures against
 * one pass over its orders. Both years stay open until the last comparison is done.
 */
import { randomUUID } from 'node:crypto';

import { leastRatio, type Row, type Rows } from './measure';
import { openYear, type Year } from './setup/year';

/**
 * PromiseLike, because the client's query builders are thenables and not real promises. They send
 * nothing until somebody awaits them.
 */
type Request = (year: Year) => PromiseLike<unknown>;

/**
 * Takes the arguments first and the year later. Throwing on an error keeps a request that fails
 * early from being timed as a fast one.
 */
const procedure =
  (name: string, given: object = {}): Request =>
  ({ client }) =>
    client.rpc(name, given).throwOnError();

/**
 * Adds the person's session token to the arguments. The given ones are spread last, so a
 * p_session_token among them would replace it.
 */
const ownProcedure =
  (name: string, given: object = {}): Request =>
  ({ client, me }) =>
    client.rpc(name, { p_session_token: me.token, ...given }).throwOnError();

const searchFor =
  (p_query: string): Request =>
  ({ client, me }) =>
    client
      .rpc('orvanta_search_users_for_contact', { p_query, p_requester_uid: me.id })
      .throwOnError();

/** The newest rows that name the person in the column. */
const rowsOf =
  (table: string, column: string, order: string): Request =>
  ({ client, me }) =>
    client
      .from(table)
      .select()
      .eq(column, me.id)
      .order(order, { ascending: false })
      .limit(50)
      .throwOnError();

const act =
  (action: string): Request =>
  ({ ask }) =>
    ask('/media/kelbo/v1/acting-capacity', { capacity: 'personal', action });

/** What phones ask for all the time. */
const requests: Record<string, Request> = {
  'The conversations': procedure('ov_list_conversation_changes', { p_since: '2000-01-01' }),
  'Changed messages': ownProcedure('ov_list_changed_messages', { p_since: '2000-01-01' }),
  'Phones without keys': ownProcedure('ov_crypto_list_waiting_phones', { p_device_id: 'phone' }),
  'Phones of groups': ownProcedure('ov_crypto_list_waiting_group_phones', {
    p_device_id: 'phone',
  }),
  'A sent message': async ({ client, me, chat }) => {
    // The id is made inside the function, so each run inserts a message of its own. One made
    // outside would come again at the second run.
    const message = { id: randomUUID(), sender_user_id: me.id, conversation_id: chat };
    await client
      .from('ov_messages')
      .insert({ ...message, encrypted_text: 'OV2.a.b' })
      .throwOnError();
  },
  'The presence of a contact': ({ client, contact }) =>
    client.from('ov_presence').select().eq('user_id', contact).throwOnError(),
  'A search for a name': searchFor('hauwa eze 2b'),
  'A search for a number': searchFor('0800000012'),
  'The calls': rowsOf('ov_calls', 'from_uid', 'created_at'),
  'The orders of a client': rowsOf('brovik_orders', 'client_uid', 'updated_at_ms'),
  'The notices of tailoring': rowsOf('items', 'owner_id', 'created_at'),
  'A search for a tailor': procedure('brovik_find_businesses', { p_search: 'Chidi Bello a0' }),
  'The market': procedure('brovik_list_market', { p_search: '', p_from: 0, p_limit: 30 }),
  'A search in the market': procedure('brovik_list_market', {
    p_search: 'ankara chidi 3f2',
    p_from: 0,
    p_limit: 30,
  }),
  'The tailors that somebody follows': ({ client, me }) =>
    client
      .from('brovik_following_businesses')
      .select()
      .or(`client_uid.eq.${me.id},follower_uid.eq.${me.id}`)
      .order('updated_at_ms', { ascending: false })
      .limit(50)
      .throwOnError(),
  'A payment for a garment': ({ runSql }) => runSql(`select sell_garment('PI-none')`),
  'A garment that sells out': ({ runSql }) =>
    runSql(`update brovik_market_listings set quantity = 1 - quantity where id = 'MKT-2'`),
  'A biography': ({ ask, contact }) => ask(`/push/mirel/profile/${contact}`),
  'The invitations of a group': (year) =>
    ownProcedure('ov_group_list_invitations', { p_conversation_id: year.group })(year),
  'A ring in a group call': ({ runSql, me, contact, group }) =>
    runSql(`select group_calling($1, $2, 'groupcall', $3)`, [me.id, contact, group]),
  'The wallet': ({ ask }) => ask('/wallet'),
  'The history of the wallet': ({ ask }) => ask('/wallet/history?before='),
  'The directory of businesses': ({ ask }) => ask('/media/kelbo/v1/businesses'),
  'The agreements to witness': act('jantel.witness-list'),
  'The deals': act('jantel.list'),
  'An opened app': ({ ask }) => ask('/usage/open', {}),
  'A sign-out': ({ askAsOther }) => askAsOther('/auth/logout', {}),
  'A deleted account': ({ askAsOther }) => askAsOther('/push/account/delete', { confirm: true }),
};

/**
 * Returns a function that does the timing, not a time, so that the comparison can run it as
 * needed. The await belongs inside the measured span, since a query builder is only sent there.
 */
const timeOf = (ask: Request, year: Year) => async () => {
  const start = performance.now();
  await ask(year);
  return performance.now() - start;
};

/**
 * Turns each order of the business into text and looks for a word in it, so the cost grows with
 * the number and the size of the orders. That makes it the measure for one full pass.
 */
const searchHerOrders = `
  select count(*) from brovik_orders job where business_uid = $1 and position('nowhere' in job::text) > 0
`;

/** When a busy tailor leaves, the pictures stay of which clients have bought what they show. */
const comparePictures = (year: Year): Promise<number> =>
  leastRatio(
    timeOf(({ runSql, me }) => runSql('select pictures_of_business($1)', [me.id]), year),
    timeOf(({ runSql, me }) => runSql(searchHerOrders, [me.id]), year),
    1000,
  );

/**
 * Ten writers with three messages each make 30 messages in either way of writing, so the two times
 * can be compared directly.
 */
const writersCount = 10;
const messagesEach = 3;

/** How much longer it takes ten members of a group to write at once than one after another. */
async function compareWriters({ writeToGroup, signIn }: Year): Promise<number> {
  // Everybody signs in before a clock starts, so the sign-ins count in neither time. The index is
  // moved by one, which asks for 1 to 10.
  const tokens = await Promise.all(
    Array.from({ length: writersCount }, (_, index) => signIn(index + 1)),
  );
  // Waits for each message before the next, so one member never writes two at once. Only different
  // members overlap.
  const send = async (token: string) => {
    for (let count = 0; count < messagesEach; count++) await writeToGroup(token);
  };
  return leastRatio(
    async () => {
      const start = performance.now();
      await Promise.all(tokens.map(send));
      return performance.now() - start;
    },
    async () => {
      const start = performance.now();
      // The same work without any overlap. If this takes 100 ms and writing at once takes 120 ms,
      // the ratio is 1.2, just the limit set below.
      for (const token of tokens) await send(token);
      return performance.now() - start;
    },
    3000,
  );
}

export const rows: Rows = async () => {
  const [few, many] = [await openYear(300), await openYear(30_000)];
  const measured: Row[] = [];
  for (const [what, ask] of Object.entries(requests)) {
    // A deletion touches what the person has left everywhere, most of which nobody has read for long.
    const limit = what === 'A deleted account' ? 5 : 2;
    // The large year comes first, as the time that is judged: 30 ms there against 20 ms in the
    // small one is a ratio of 1.5.
    const ratio = await leastRatio(timeOf(ask, many), timeOf(ask, few), 1000);
    measured.push({ what, comparedWith: 'the same among 300 people, not 30,000', ratio, limit });
  }
  measured.push({
    what: 'Ten members of a group of thirty who write at once',
    comparedWith: 'one after another',
    ratio: await compareWriters(many),
    limit: 1.2,
  });
  measured.push({
    what: 'Finding what goes with a tailor of 5,000 orders and 50 pictures',
    comparedWith: 'searching these orders once',
    ratio: await comparePictures(many),
    limit: 6,
  });
  // Stopped only here, because the two comparisons above still use the large year.
  await few.stop();
  await many.stop();
  return measured;
};
