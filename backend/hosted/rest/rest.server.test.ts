/*
 * Runs the REST interface through the client library, on a server with two people. Tests that need
 * data call `createRoom`, which gives each its own room with three notes by Ann, so that they
 * don't disturb each other. Bob mostly reads what Ann wrote, and clients without a session show
 * what is refused. Replies are compared by status and error code as well as by data.
 */
import type { SupabaseClient } from '@supabase/supabase-js';

import { createHostedClient, type Person, serverAddress, signUpPerson } from '../../testing/server';

/**
 * Apostrophe, comma, quotes and brackets also have a meaning in filters or SQL, so the text has to
 * be quoted correctly on its way.
 */
const trickyText = 'it\'s, "quoted" (1)';
/**
 * Unique numbers also make the titles unique, on which the upsert test relies.
 */
let nextRoom = 1;
let ann: Person;
let bob: Person;

beforeAll(async () => {
  [ann, bob] = await Promise.all([signUpPerson('Ann'), signUpPerson('Bob')]);
});

/** Ann's room, with three notes. */
async function createRoom() {
  const id = nextRoom++;
  await ann.client.from('rooms').insert({ id, title: `Room ${id}`, tags: ['a', 'b,c'] });
  const notes = [trickyText, 'two', 'Three'].map((body, index) => {
    return { room_id: id, place: index + 1, body };
  });
  const { error } = await ann.client.from('notes').insert(notes);
  // Stops here if the notes were refused, rather than in a later check that misses them.
  expect(error).toBeNull();
  return id;
}

describe('reading', () => {
  let room: number;
  beforeAll(async () => {
    // Shared by the tests of this group, which only read it.
    room = await createRoom();
  });

  type Notes = ReturnType<typeof notesOf>;
  // The order is fixed because the expected places are compared as arrays. `room` is read only
  // when this is called, after `beforeAll`.
  const notesOf = (client: SupabaseClient) =>
    client.from('notes').select('place').eq('room_id', room).order('place');

  // The filters are functions because this table is built before any room exists.
  test.each<[string, (notes: Notes) => Notes, number[]]>([
    ['neq', (notes) => notes.neq('place', 2), [1, 3]],
    ['gt', (notes) => notes.gt('place', 1), [2, 3]],
    ['gte and lt', (notes) => notes.gte('place', 2).lt('place', 3), [2]],
    ['in, with quoted text', (notes) => notes.in('body', ['two', trickyText]), [1, 2]],
    ['not in', (notes) => notes.not('place', 'in', '(1,2)'), [3]],
    ['is', (notes) => notes.is('body', null), []],
    ['ilike', (notes) => notes.ilike('body', 't%'), [2, 3]],
    ['or', (notes) => notes.or('place.eq.1,and(place.gt.2,body.eq.Three)'), [1, 3]],
    ['range', (notes) => notes.range(1, 2), [2, 3]],
  ])('filters with %s', async (_, filter, expected) => {
    const { data } = await filter(notesOf(bob.client));
    expect(data?.map((note) => note.place)).toEqual(expected);
  });

  test('counts what there is beside what it sends', async () => {
    const notes = () => bob.client.from('notes');
    // The limit cuts the rows but not the count: 1 of 3 is sent, hence the status 206.
    const part = await notes().select('place', { count: 'exact' }).eq('room_id', room).limit(1);
    expect(part).toMatchObject({ status: 206, count: 3, data: [{ place: 1 }] });
    const head = await notes().select('*', { count: 'exact', head: true }).eq('room_id', room);
    expect(head).toMatchObject({ count: 3, data: null });
  });

  test('a single row is an object, and anything else an error', async () => {
    const one = await notesOf(bob.client).eq('place', 2).single();
    expect(one.data).toEqual({ place: 2 });
    // No note has place 9. `single` makes that an error, while `maybeSingle` below gives null.
    const none = await notesOf(bob.client).eq('place', 9).single();
    expect(none).toMatchObject({ status: 406, error: { code: 'PGRST116' } });
    expect(await notesOf(bob.client).eq('place', 9).maybeSingle()).toMatchObject({ data: null });
  });

  test('embeds linked rows in both directions', async () => {
    // A note has one room and one author, so each is embedded as an object, the room under the
    // name given before the colon.
    const note = await ann.client
      .from('notes')
      .select('room:rooms(title), ov_users!inner(id)')
      .eq('room_id', room)
      .eq('place', 1)
      .single();
    expect(note.data).toEqual({ room: { title: `Room ${room}` }, ov_users: { id: ann.id } });

    // The other direction gives arrays. Order and limit apply to `notes` only, so it has places 3
    // and 2 while `total` still counts 3.
    const withNotes = await bob.client
      .from('rooms')
      .select('title, notes(place), total:notes(count)')
      .eq('id', room)
      .order('place', { referencedTable: 'notes', ascending: false })
      .limit(2, { referencedTable: 'notes' })
      .single();
    expect(withNotes.data).toEqual({
      title: `Room ${room}`,
      notes: [{ place: 3 }, { place: 2 }],
      total: [{ count: 3 }],
    });
  });
});

describe('writing', () => {
  test('changes only what the row rules allow', async () => {
    const room = await createRoom();
    // Not sent until it is awaited, so each use can still add its own `select`.
    const edit = (person: Person) =>
      person.client.from('notes').update({ body: 'new' }).eq('room_id', room).eq('place', 1);
    // Rows that Bob may not change are passed over without an error, so the list is empty.
    expect((await edit(bob).select()).data).toEqual([]);
    expect((await edit(ann).select('body').single()).data).toEqual({ body: 'new' });

    // Names Ann as the author, but is sent without a session.
    const asAnn = { room_id: room, body: 'forged', author_id: ann.id };
    const forged = await createHostedClient().from('notes').insert(asAnn);
    expect(forged).toMatchObject({ status: 401, error: { code: '42501' } });
    const removed = await ann.client.from('notes').delete().eq('room_id', room).select('place');
    // Three are the notes of `createRoom`, so the forged one wasn't stored.
    expect(removed.data).toHaveLength(3);
  });

  test('takes only the columns that phones write, of whole rows', async () => {
    const room_id = await createRoom();
    const created_at = '2001-01-01T00:00:00+00:00';
    const notes = () => ann.client.from('notes');
    const row = { room_id, body: 'old', place: 7, created_at };
    const { data: note } = await notes().insert(row).select().single();
    // The insert succeeds, but the date that was sent is not the one stored.
    expect(note).toMatchObject({ place: 7, created_at: expect.not.stringContaining('2001') });
    // A whole row as a phone might send it back: the other `id` and the date are ignored, and only
    // the body changes.
    const change = { ...row, id: ann.id, body: 'new' };
    const changed = await notes().update(change).eq('id', note.id).select().single();
    expect(changed.data).toEqual({ ...note, body: 'new' });
    // With nothing but a column that may not be written, the update is refused instead of ignored.
    const nothing = await notes().update({ created_at }).eq('id', note.id);
    expect(nothing.error?.code).toBe('42501');
  });

  test('an upsert keeps what it does not name', async () => {
    const rooms = () => ann.client.from('rooms');
    const id = await createRoom();
    const title = `Room ${id}`;
    // One more than 2 ** 53, which a JavaScript number can't hold exactly. So it is sent as a
    // string and read back as text.
    const visits = '9007199254740993';
    await rooms().upsert({ id, title, settings: { color: { dark: 1 } }, visits });
    // Finds the row by its title and names neither `settings` nor `visits`, which have to survive.
    // `->>` gives text, so the 1 comes back as '1'.
    const merged = await rooms()
      .upsert({ id, title, tags: ['x'] }, { onConflict: 'title' })
      .select('tags, dark:settings->color->>dark, visits::text')
      .single();
    expect(merged.data).toEqual({ tags: ['x'], dark: '1', visits });
    const options = { onConflict: 'title', ignoreDuplicates: true };
    // The row exists and is skipped, so there is nothing to return.
    expect((await rooms().upsert({ id, title }, options).select()).data).toEqual([]);
  });
});

test('functions return values, rows that can be filtered, nothing, or an error', async () => {
  const room = await createRoom();
  expect((await ann.client.rpc('who_am_i')).data).toBe(ann.id);
  expect((await createHostedClient().rpc('who_am_i')).data).toBeNull();
  const notes = ann.client.rpc('notes_of', { p_room: room });
  // Filter and limit work on the function's rows: places 2 and 3 pass, and one is sent.
  expect((await notes.select('place').gt('place', 1).limit(1)).data).toEqual([{ place: 2 }]);
  expect(await ann.client.rpc('do_nothing')).toMatchObject({ status: 204, error: null });
  expect(await ann.client.rpc('refuse')).toMatchObject({
    status: 400,
    error: { code: 'P0001', message: 'Not today', details: 'It is closed', hint: 'Come tomorrow' },
  });
});

test('what only the row rules may ask is closed to phones, and nonsense is refused', async () => {
  const people = { one: ann.id, other: bob.id };
  const { error } = await createHostedClient().rpc('relationship_refusal', people);
  // The same code as for a function that doesn't exist.
  expect(error?.code).toBe('PGRST202');
  for (const path of ['notes', 'rpc/notes_of']) {
    // Cut-off JSON, null, a list holding null, and a nested list as an argument. Each may be
    // refused, but not with a server error.
    for (const body of ['{', 'null', '[null]', '{"p_room":[[1]]}']) {
      const reply = await fetch(`${serverAddress()}/rest/v1/${path}`, { method: 'POST', body });
      // Path and body are compared too, so that a failure shows which request it was.
      expect([path, body, reply.status < 500]).toEqual([path, body, true]);
    }
  }
});

test('no reply grows without end, and patterns that take hours are refused', async () => {
  // Asks for 6000 rows and gets the first 5000, without an error.
  const many = await ann.client.rpc('count_to', { p_last: 6000 });
  expect(many.data).toHaveLength(5000);
  // 60,000 times 1000 characters are 60 million, which is refused as a whole.
  const large = await ann.client.rpc('repeat_text', { p_text: 'x'.repeat(1000), p_times: 60_000 });
  expect(large).toMatchObject({ status: 413 });
  // Somebody's huge rows keep nobody from the others in the list.
  const room_id = await createRoom();
  await ann.client
    .from('notes')
    .update({ body: 'x'.repeat(90_000) })
    .eq('room_id', room_id);
  // 300 names for the same column make each row about 27 million characters. Two rows are sent and
  // the third is left out, instead of refusing the reply.
  const copies = Array.from({ length: 300 }, (_, copy) => `a${copy}:body`);
  const notes = ann.client.from('notes').select(copies.join()).eq('room_id', room_id);
  expect((await notes).data).toHaveLength(2);
  // Nested repetition can take exponential time in a backtracking matcher, so the pattern is
  // refused with a 400.
  const pattern = ann.client.from('notes').select().filter('body', 'imatch', '(a*)*b');
  expect(await pattern).toMatchObject({ status: 400, error: { code: 'PGRST100' } });
});

// Unknown names and SQL in place of names or values have to come back as a client error with the
// right code.
test.each<[string, (client: SupabaseClient) => PromiseLike<unknown>, number, string]>([
  ['a table', (client) => client.from('nothing').select(), 404, 'PGRST205'],
  ['a function', (client) => client.rpc('nothing', { a: 1 }), 404, 'PGRST202'],
  ['a column', (client) => client.from('rooms').select('nothing'), 400, '42703'],
  ['a column to write', (client) => client.from('rooms').insert({ x: 1 }), 400, 'PGRST204'],
  ['SQL as a column', (client) => client.from('rooms').select('id"; drop'), 400, '42703'],
  ['SQL as an order', (client) => client.from('rooms').select().order('id;x'), 400, '42703'],
  ['SQL as a value', (client) => client.from('rooms').select().eq('id', '1 or 1=1'), 400, '22P02'],
  ['a relation', (client) => client.from('rooms').select('ov_users(id)'), 400, 'PGRST200'],
])('an unknown name is refused: %s', async (_, ask, status, code) => {
  expect(await ask(ann.client)).toMatchObject({ status, error: { code } });
});
