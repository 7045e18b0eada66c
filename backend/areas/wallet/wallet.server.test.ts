/*
 * Runs withdrawals and account verifications through the running backend, from the request to the
 * decisions of staff. Each test signs up its own people, gives them money through the development
 * panel's actions, and then decides with the clients of those people. The expected texts and rows
 * therefore come from the database's own functions and permissions. The steps within a test build
 * on each other, since a decision depends on the state that the one before it left.
 */
import { type Person, runDevAction, signUpPerson } from '../../testing/server';

async function signUpStaff(role: string): Promise<Person> {
  const member = await signUpPerson(role);
  await runDevAction('staff/setRoles', member.id, role);
  return member;
}

/** The id of the request. */
async function withdraw({ id }: Person, amount: string): Promise<string> {
  // Every call adds 10000 naira first, so a person who withdraws 9000 keeps 1000. Tests that need
  // the balance as it is run the panel's action directly instead.
  await runDevAction('wallet/deposit', id, '10000');
  return runDevAction('wallet/withdraw', id, amount);
}

/**
 * Returns the error's message instead of throwing, so that one `expect` can compare either a
 * success or a refusal. The actor is the client's own person unless a test passes another id, to
 * act in somebody else's name.
 */
const decide = async ({ id, client }: Person, action: string, request: string, actor = id) => {
  const { data, error } = await client.rpc('cofra_transition_withdrawal', {
    p_request_id: request,
    p_action: action,
    p_actor_uid: actor,
    p_reason: 'A test',
    p_settlement_reference: action === 'settle' ? 'OV-SETTLE-1' : '',
  });
  return error?.message ?? data;
};

const ok = { ok: true };

test('a withdrawal is settled only after its approval, and is final then', async () => {
  const [ada, finance] = [await signUpPerson('Ada'), await signUpStaff('finance_admin')];
  const request = await withdraw(ada, '9000');
  // The request goes from pending to held, approved and settled. Settling is tried in each state
  // before the approval, and has to fail there.
  expect(await decide(finance, 'settle', request)).toMatch('is pending. It can');
  expect(await decide(finance, 'hold', request)).toEqual(ok);
  expect(await decide(finance, 'settle', request)).toMatch('is held');
  expect(await decide(finance, 'approve', request)).toEqual(ok);
  expect(await decide(finance, 'settle', request)).toEqual(ok);
  for (const action of ['approve', 'hold', 'reject']) {
    expect(await decide(finance, action, request)).toMatch('is settled');
  }
  // Phones ask again when an answer got lost, but nobody else settles it once more.
  expect(await decide(finance, 'settle', request)).toEqual(ok);
  // The colleague has the same role, so this refusal depends on who settled the request and not on
  // the role.
  const colleague = await signUpStaff('finance_admin');
  expect(await decide(colleague, 'settle', request)).toMatch('is settled');
  // Of 10000 naira 9000 are gone, which leaves 1000: 1001 is the smallest whole sum that has to
  // fail.
  await expect(runDevAction('wallet/withdraw', ada.id, '1001')).rejects.toThrow('not enough');
  const { data } = await finance.client.from('cofra_payout_requests').select().eq('id', request);
  expect(data).toMatchObject([
    { status: 'settled', metadata: { netAmount: 8950, settlementReference: 'OV-SETTLE-1' } },
  ]);
});

test('the record of a payout stays, whatever its staff write beside it', async () => {
  const [ada, finance] = [await signUpPerson('Ada'), await signUpStaff('finance_admin')];
  const request = await withdraw(ada, '9000');
  expect(await decide(finance, 'approve', request)).toEqual(ok);
  // A function, because each use needs a new query.
  const entries = () => finance.client.from('admin_audit_logs');
  const entry = { id: finance.id, actorUid: finance.id, action: 'payout_approved', summary: '' };
  const write = (targetId: string) =>
    entries().upsert(
      { ...entry, targetType: 'wallet_payout_request', targetId },
      { ignoreDuplicates: true },
    );
  // Both writes use the same id, and `ignoreDuplicates` leaves an existing row as it is. After
  // them, the request still has to have exactly one entry.
  await write('another').throwOnError();
  await write(request).throwOnError();
  expect((await entries().select('action').eq('targetId', request)).data).toEqual([
    { action: 'payout_approved' },
  ]);
});

test('a rejection returns the money once, even if two of the staff reject at the same time', async () => {
  const ada = await signUpPerson('Ada');
  const staff = [await signUpStaff('finance_admin'), await signUpStaff('finance_admin')];
  const request = await withdraw(ada, '9000');
  // Both calls start before either has answered. Either of the two may win, so the answers are
  // looked up without regard to their order.
  const answers = await Promise.all(staff.map((member) => decide(member, 'reject', request)));
  expect(answers).toContainEqual(ok);
  expect(answers).toContainEqual(expect.stringContaining('is rejected'));
  // 1000 were left and 9000 come back, which makes 10000. Had the money come back twice, 10001
  // would pass; had it not come back, the withdrawal of 10000 below would fail.
  await expect(runDevAction('wallet/withdraw', ada.id, '10001')).rejects.toThrow('not enough');
  await runDevAction('wallet/withdraw', ada.id, '10000');
});

test('withdrawals are for finance staff, and verifications for verification staff', async () => {
  const ada = await signUpPerson('Ada Obi');
  const finance = await signUpStaff('finance_admin');
  const verifier = await signUpStaff('verification_admin');
  const request = await withdraw(ada, '9000');
  await runDevAction('wallet/checkAccount', ada.id, 'ADA OBI');

  // Ada has no role and the verifier has a different one. Reading gives them an empty list and no
  // error, even though one of the requests is Ada's own.
  for (const person of [ada, verifier]) {
    expect(await decide(person, 'approve', request)).toMatch('Only finance staff');
    expect((await person.client.from('cofra_payout_requests').select()).data).toEqual([]);
  }
  // Ada's client names the finance member as the actor, which must not lend her that role.
  expect(await decide(ada, 'approve', request, finance.id)).toMatch('Sign in again');
  const own = await withdraw(finance, '9000');
  expect(await decide(finance, 'approve', own)).toMatch('Somebody else has to decide');

  // Returns the changed rows, so an empty list means that the update reached none. The forged
  // fields try to set the approver and the account's verification by hand; the verifier's result
  // has to show the verifier's own id and `false` instead.
  const approve = async ({ client }: Person) => {
    const profiles = () => client.from('wallet_verification_profiles');
    const { data: seen } = await profiles().select().eq('id', ada.id).maybeSingle();
    const decidedAccountId = seen?.latestAccountId;
    const forged = { approvedByUid: finance.id, businessAccountVerified: true };
    const decision = { commandCenterStatus: 'approved', decidedAccountId, ...forged };
    return (await profiles().update(decision).eq('id', ada.id).select()).data;
  };
  expect(await approve(ada)).toEqual([]);
  expect(await approve(finance)).toEqual([]);
  expect(await approve(verifier)).toMatchObject([
    { approvedByUid: verifier.id, businessAccountVerified: false },
  ]);
});
