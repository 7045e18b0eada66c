/*
 * Measures the server under 200 chatting phones and sends the rows to the process that forked this
 * one. The same messages go once through the server's HTTP address and once straight to the
 * database, so the ratio shows what the server adds. Afterwards the same phones serve to compare
 * how fast news of a deletion arrives with two followers and with all. The turns share the counter
 * `heard`, so they have to run one after the other.
 */
import { randomUUID } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';
import { Pool } from 'pg';

import { type Person, runDevAction, serverAddress, signUpPerson } from '@/backend/testing/server';
import { leastRatio, type Row } from '../measure';

const phoneCount = 200;
const messagesEach = 10;
const text = 'x'.repeat(400);

interface Phone extends Person {
  conversation: string;
}

/** Each message arrives on two phones. */
let heard = 0;

type Send = (phone: Phone) => Promise<unknown>;

/** Two people who have their chat with each other open. */
async function openChat(): Promise<Phone[]> {
  const people = [await signUpPerson('Ann'), await signUpPerson('Bob')] as const;
  await runDevAction('people/connect', people[0].id, people[1].id);
  // Sorted, so that the key is the same whichever of the two comes first.
  const key = people.map(({ id }) => id).sort();
  const { data } = await people[0].client
    .from('ov_conversations')
    .insert({ conversation_key: key.join('_'), type: 'direct' })
    .select('id')
    .single()
    .throwOnError();
  const conversation: string = data.id;
  const filter = `conversation_id=eq.${conversation}`;
  const changes = { event: '*', schema: 'public', table: 'ov_messages', filter } as const;
  for (const { client } of people) {
    // Waits for the subscription, as a message sent earlier would go unheard and `chat` would wait
    // for it forever.
    await new Promise<void>((resolve) => {
      const channel = client.channel('chat').on('postgres_changes', changes, () => {
        heard += 1;
      });
      channel.subscribe((status) => status === 'SUBSCRIBED' && resolve());
    });
  }
  return people.map((person) => ({ ...person, conversation }));
}

const throughServer: Send = async ({ id, token, conversation }) => {
  const response = await fetch(`${serverAddress()}/rest/v1/ov_messages`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', 'x-orvanta-session': token },
    body: JSON.stringify({
      conversation_id: conversation,
      sender_user_id: id,
      encrypted_text: text,
    }),
  });
  if (!response.ok) throw new Error(await response.text());
  await response.arrayBuffer();
};

function directly(database: string): Send {
  // The 200 phones share ten connections, so the time a phone waits for a free one counts as part
  // of its message.
  const pool = new Pool({ connectionString: database, max: 10 });
  return async ({ id, token, conversation }) => {
    const connection = await pool.connect();
    await connection.query('begin');
    // The `true` limits both settings to this transaction. After the commit the connection goes
    // back to the pool without this phone's role and session.
    await connection.query(
      `select set_config('role', 'anon', true), set_config('request.headers', $1, true)`,
      [JSON.stringify({ 'x-orvanta-session': token })],
    );
    await connection.query(
      `insert into ov_messages (conversation_id, sender_user_id, encrypted_text)
       values ($1, $2, $3)`,
      [conversation, id, text],
    );
    await connection.query('commit');
    connection.release();
  };
}

/** All phones send at the same time, each one message after the other. */
async function chat(phones: Phone[], send: Send) {
  const times: number[] = [];
  heard = 0;
  const start = performance.now();
  await Promise.all(
    phones.map(async (phone) => {
      for (let count = 0; count < messagesEach; count++) {
        const sentAt = performance.now();
        await send(phone);
        times.push(performance.now() - sentAt);
      }
    }),
  );
  // Elapsed time over all messages, not the average wait of one: 2,000 messages in 10 seconds give
  // 5 ms, however long each took.
  const perRequest = (performance.now() - start) / times.length;
  // What hasn't arrived yet would slow down the next turn.
  while (heard < 2 * times.length) await setTimeout(10);
  times.sort((one, other) => one - other);
  // Of 2,000 sorted times this is the one at index 1,980, the fastest of the slowest twenty.
  return { perRequest, slowest: times[Math.floor(times.length * 0.99)] ?? 0 };
}

/** By a change of their membership, phones know that somebody has deleted a message. */
const followDeletions = ({ id, client }: Phone, onDeletion?: () => void) =>
  new Promise<void>((resolve) => {
    const [event, schema, table] = ['UPDATE', 'public', 'ov_conversation_members'] as const;
    const filter = `user_id=eq.${id}`;
    let latest: unknown = null;
    client
      .channel('memberships')
      .on('postgres_changes', { event, schema, table, filter }, ({ new: { revised_at: time } }) => {
        // Several changes with the same `revised_at` count as one piece of news.
        if (time !== latest) onDeletion?.();
        latest = time;
      })
      .subscribe((status) => status === 'SUBSCRIBED' && resolve());
  });

/** How much longer it takes to hear of a deletion when all phones follow them, not only two. */
async function compareDeletions([ann, bob, ...others]: Phone[]): Promise<number> {
  if (!ann || !bob) throw new Error('It takes two.');
  // Replaced in each turn by the function that ends that turn's wait.
  let hear = () => {};
  const shortestTime = async () => {
    // The shortest of twenty turns, so that a single disturbed turn doesn't change the result.
    let shortest = Infinity;
    for (let turn = 0; turn < 20; turn++) {
      const id = randomUUID();
      const row = { id, conversation_id: ann.conversation, sender_user_id: ann.id };
      await ann.client
        .from('ov_messages')
        .insert({ ...row, encrypted_text: text })
        .throwOnError();
      const start = performance.now();
      // Set up before the update is sent, since the news may arrive before the update's own
      // response.
      const heardOfIt = new Promise<void>((resolve) => {
        hear = resolve;
      });
      const deleted = { metadata: { deleted: true } };
      await ann.client.from('ov_messages').update(deleted).eq('id', id).throwOnError();
      await heardOfIt;
      shortest = Math.min(shortest, performance.now() - start);
    }
    return shortest;
  };
  await followDeletions(ann);
  // The wrapper looks up `hear` when news arrives. Passing `hear` itself would keep the empty
  // function from above.
  await followDeletions(bob, () => hear());
  const betweenTwo = await shortestTime();
  // The others join only after the first measurement, as nothing here ends a subscription again.
  for (const other of others) await followDeletions(other);
  return (await shortestTime()) / betweenTwo;
}

async function main(): Promise<void> {
  const phones: Phone[] = [];
  while (phones.length < phoneCount) phones.push(...(await openChat()));
  const sendDirectly = directly(process.argv[2] ?? '');
  const best = { perRequest: Infinity, slowest: Infinity };
  // Each call runs its own chats and notes the best figure of the server's side alone, for the
  // texts below. The direct runs leave `best` untouched.
  const compare = (figure: 'perRequest' | 'slowest') =>
    leastRatio(
      async () => {
        const figures = await chat(phones, throughServer);
        best[figure] = Math.min(best[figure], figures[figure]);
        return figures[figure];
      },
      async () => (await chat(phones, sendDirectly))[figure],
    );
  // One after the other: chats at the same time would reset and raise each other's `heard`.
  const ratios = { perRequest: await compare('perRequest'), slowest: await compare('slowest') };
  const comparedWith = 'the same statements sent to the database directly';
  const measured: Row[] = [
    {
      what: `A message of ${phoneCount} phones that chat, ${Math.round(1000 / best.perRequest)} a second`,
      comparedWith,
      ratio: ratios.perRequest,
      limit: 3,
    },
    {
      what: `The slowest hundredth of these, ${Math.round(best.slowest)} ms`,
      comparedWith,
      ratio: ratios.slowest,
      limit: 3,
    },
    {
      what: `News of a deleted message while ${phoneCount} phones follow deletions`,
      comparedWith: 'while two do',
      ratio: await compareDeletions(phones),
      limit: 2,
    },
  ];
  // Exits only once the message has been handed over; the open channels and the pool would
  // otherwise keep the process alive.
  process.send?.(measured, () => process.exit());
}

void main();
