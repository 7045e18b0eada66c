/*
 * Gives a person rows and files of chosen ages, runs the retention once and compares what is left.
 * The ages are written straight into the database. One table is renamed during the run, so that
 * its part fails while the others still have to do their work.
 */
import { withClient } from '../../hosted/databases';
import { runDevAction, signUpPerson } from '../../testing/server';

test('what has grown old goes, and what people still see stays', async () => {
  const ann = await signUpPerson('Ann');
  const upload = (name: string) =>
    ann.client.storage.from('chat-media').upload(`brovik-request-prepared/${ann.id}/${name}`, 'x');
  // The queries tell the files apart by their last four letters, so each name needs exactly four.
  // "gone" and "used" get an old attachment row, "lost" and "sent" only an old file; a request
  // still names "used" and "sent", and these two stay.
  for (const name of ['gone', 'used', 'lost', 'sent'])
    expect((await upload(name)).error).toBeNull();

  const left = await withClient(process.env.TEST_SERVER_DATABASE ?? '', async (client) => {
    // With `false` the setting lasts as long as the connection, so the view `me` can read it in
    // every later statement.
    await client.query(`select set_config('test.me', $1, false)`, [ann.id]);
    // `now()` doesn't change within a statement, so the end of "left" and the first start of
    // "next", both 260 days ago, are exactly equal, as the rule for sessions demands. Of the
    // notices, number 1 is the newest: number 100 has 99 later ones and stays, number 101 has 100
    // and goes.
    await client.query(`
      create temp view me as select current_setting('test.me')::uuid as id;
      insert into ov_usage_sessions (user_id, network, opened_at)
      select id, '{}', now() - days * interval '1 day' from me, unnest(array[100, 200]) days;
      insert into ov_sessions (user_id, device_id, token_hash, created_at, expires_at)
      select id, phone, sha256((id || phone || days)::bytea), now() - days * interval '1 day',
        now() - days * interval '1 day'
      from me, unnest(array['old', 'older']) phone, unnest(array[100, 200]) days;
      -- The phone "left" still asks, and hears that the account is open on the next one.
      insert into ov_sessions (user_id, device_id, token_hash, created_at, ended_at, expires_at)
      select id, phone, sha256((id || phone || began)::bytea), now() - began * interval '1 day',
        now() - ended * interval '1 day', now() - interval '100 days'
      from me, (values ('left', 310, 260), ('next', 260, 210), ('next', 210, 150)) turn (phone, began, ended);
      insert into items (id, parent_id, owner_id, created_at)
      select id || '-' || number, '', id, now() - interval '1 year' - number * interval '1 minute'
      from me, generate_series(1, 105) number;
      insert into brovik_relay_attachments (
        request_id, attachment_type, storage_bucket, storage_path, sender_uid, created_at
      )
      select 'deleted', 'style_image', 'chat-media', 'brovik-request-prepared/' || id || '/' || name, id,
        now() - interval '1 year'
      from me, unnest(array['gone', 'used']) name;
      insert into brovik_job_requests (id, sender_uid, payload)
      select 'REQ-' || name || id, id,
        jsonb_build_object('picture', 'brovik-request-prepared/' || id || '/' || name)
      from me, unnest(array['used', 'sent']) name;
      -- Of forms that were left on phones.
      update storage.objects set created_at = now() - interval '91 days'
      from me where owner_id = me.id and right(name, 4) in ('lost', 'sent');
    `);
    // What fails keeps nothing else from going.
    await client.query('alter table ov_diagnostic_events rename to somewhere_else');
    // It doesn't matter that no row is named, as `forgetOld` takes only the backend and goes
    // through all parts.
    await runDevAction('retention/run', '');
    // The table gets its name back before anything is compared, so a failed expectation doesn't
    // leave the database without it.
    await client.query('alter table somewhere_else rename to ov_diagnostic_events');
    const { rows } = await client.query(`
      select
        (select count(*)::int from ov_usage_sessions where user_id = me.id) as usage,
        (select count(*)::int from ov_sessions where user_id = me.id) as sessions,
        (select count(*)::int from items where owner_id = me.id::text) as notices,
        (select array_agg(right(name, 4) order by name) from storage.objects where owner_id = me.id) as files
      from me`);
    // The six sessions are Ann's own, one each of "old", "older" and "left", and both of "next".
    return rows[0];
  });
  // Ann's own session, the last one of each phone, and the one by which another was left.
  expect(left).toEqual({ usage: 1, sessions: 6, notices: 100, files: ['sent', 'used'] });
});
