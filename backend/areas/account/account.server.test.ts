/*
 * Checks on the test server who may read or change an account, and how long a session counts. A
 * row that is out of reach is missing without an error, while a forbidden table or field fails
 * with a code, so the tests expect different things of the two. Two of them let an SQL statement
 * cross a request, to test what happens when both touch the same person.
 */
import { crossing } from '../../testing/crossing';
import { askApi, createHostedClient, runDevAction, signUpPerson } from '../../testing/server';

test('people see and change only themselves, whatever the staff may see', async () => {
  const ann = await signUpPerson('Ann');
  const bob = await signUpPerson('Bob');
  const stranger = createHostedClient();

  expect((await stranger.from('ov_users').select()).data).toEqual([]);
  const seenBy = async ({ client }: typeof ann) =>
    (await client.from('ov_users').select('phone').in('id', [ann.id, bob.id])).data;
  expect(await seenBy(ann)).toEqual([{ phone: ann.phone }]);
  const helper = await signUpPerson('Helper');
  await runDevAction('staff/setRoles', helper.id, 'support_admin');
  // The same client sees more or less as soon as the role changes, without a new sign-in. An
  // auditor gets an empty list, as the query asks only for Ann and Bob.
  expect(await seenBy(helper)).toHaveLength(2);
  await runDevAction('staff/setRoles', helper.id, 'auditor');
  expect(await seenBy(helper)).toEqual([]);
  const change = { display_name: 'Robert' };
  const byAnn = await ann.client.from('ov_users').update(change).eq('id', bob.id).select();
  const byBob = await bob.client.from('ov_users').update(change).eq('id', bob.id).select();
  // Ann's update finds no row to change, which is no error, so the number of returned rows has to
  // tell.
  expect([byAnn.data?.length, byBob.data?.length]).toEqual([0, 1]);
  for (const table of ['ov_sessions', 'ov_devices']) {
    expect((await ann.client.from(table).select()).error?.code).toBe('42501');
  }
});

test('nobody gives himself a role, a verification, another number or an endless name', async () => {
  const { id, phone, client } = await signUpPerson('Ann');
  const refused = [
    { role: 'admin' },
    { phone: '+2348000000000' },
    { referral_code: 'MINE' },
    { metadata: { verified: true } },
    { metadata: { commander_roles: ['chief'] } },
    { metadata: { businessVerificationStatus: 'approved' } },
  ];
  // Each change goes alone, so that one refusal can't hide that another would have passed.
  for (const change of refused) {
    const { error } = await client.from('ov_users').update(change).eq('id', id);
    expect(error?.code).toBe('42501');
  }
  // These 400 characters break a check constraint (23514), not a permission (42501): the field may
  // be changed, but not to this.
  const endless = { display_name: 'Ann '.repeat(100) };
  expect((await client.from('ov_users').update(endless).eq('id', id)).error?.code).toBe('23514');
  // Every saved profile contains these fields, unchanged.
  const same = { id, phone, metadata: { verified: false, commander_roles: [], mood: 'fine' } };
  // The guarded fields pass here because they give nothing new, and the free one beside them is
  // saved.
  const { data } = await client.from('ov_users').upsert(same).select('metadata').single();
  expect(data?.metadata.mood).toBe('fine');
});

// An upsert inserts when it finds no row, so a late save could bring the deleted person back. It
// has to fail instead.
test('whoever saves a profile while it is deleted creates no account', async () => {
  const { id, client } = await signUpPerson('Ann');
  const sql = 'delete from ov_users where id = $1';
  const saved = await crossing({ sql, values: [id] }, () =>
    client.from('ov_users').upsert({ id, phone: '+2348031234567', display_name: 'Ann' }),
  );
  expect(saved).toMatchObject({ value: { error: { code: 'PT404' } } });
});

test('a session counts until it expires, ends or its phone is revoked', async () => {
  for (const [action, code] of [
    ['expire', 'AST_EXPIRED'],
    ['end', 'AST_REVOKED'],
  ]) {
    // Each round takes a new person, since the session is spent afterwards. The owner is looked up
    // before and after, so the null can only come from the action. The database just says null,
    // while the API also gives the reason.
    const { id, token, client } = await signUpPerson('Ann');
    const ownerOf = () => client.rpc('orvanta_session_user_id', { p_session_token: token });
    expect((await ownerOf()).data).toBe(id);
    expect((await askApi('/auth/iam/status', { token })).reply).toMatchObject({ ok: true });
    await runDevAction(`accounts/${action}`, id);
    expect((await ownerOf()).data).toBeNull();
    expect(await askApi('/auth/iam/status', { token })).toMatchObject({
      status: 401,
      reply: { ok: false, code },
    });
  }
});

// The statement locks the person's row before it adds the session, so a sign-in that needs the
// same lock has to wait and then finds that session. PostgreSQL runs the insert into ov_devices
// although nothing reads from it.
test('of two phones on which somebody signs in at the same time, one stays signed in', async () => {
  const ann = await signUpPerson('Ann');
  // The other phone's sign-in, on its way.
  const sql = `with person as (select id from ov_users where id = $1 for no key update),
    phone as (insert into ov_devices (user_id, device_id) select id, 'other' from person)
    insert into ov_sessions (user_id, device_id, token_hash) select id, 'other', token_hash($2) from person`;
  const other = `other ${ann.token}`;
  await crossing({ sql, values: [ann.id, other] }, () =>
    runDevAction('accounts/signInAgain', ann.id),
  );
  // The session that was on its way must not survive beside the newer one.
  expect(await askApi('/auth/iam/status', { token: other })).toMatchObject({ status: 401 });
});
