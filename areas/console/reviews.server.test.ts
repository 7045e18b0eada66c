/*
 * Tests decisions of the console against a running server: on withdrawals, on bank accounts and on
 * business badges. Staff act through the same functions as the app, and the results are read from
 * their messages, the audit log and the stored rows. Several steps use a row loaded earlier on
 * purpose, to show what happens when somebody decides on an outdated view. The last test also
 * writes to the tables directly, to show what holds without the app's functions.
 */
import { askApi, pushesTo, runDevAction, signUpPerson } from '@/backend/testing/server';
import { openStaffPhone } from '@/backend/testing/staffPhone';
import { untilSo } from '@/backend/testing/waiting';

/**
 * One object with the phone and all the functions under test, for a person with this role.
 */
const openDesk = (role: string) =>
  openStaffPhone(role, () => ({
    ...(require('./verifications/decisions') as typeof import('./verifications/decisions')),
    ...(require('./withdrawals/decisions') as typeof import('./withdrawals/decisions')),
    ...(require('./withdrawals/payoutRequests') as typeof import('./withdrawals/payoutRequests')),
    ...(require('@/contract/verificationDesk') as typeof import('@/contract/verificationDesk')),
    ...(require('@/server/runProcedure') as typeof import('@/server/runProcedure')),
    ...(require('@/base/alerts/alertBus') as typeof import('@/base/alerts/alertBus')),
  }));

/**
 * Oldest first, so that tests can compare the order of the decisions.
 */
const readAudit = async ({ client }: Awaited<ReturnType<typeof openDesk>>, targetId: string) => {
  const entries = client.from('admin_audit_logs').select('action, metadata');
  return (await entries.eq('targetId', targetId).order('createdAt').throwOnError()).data;
};

test('a withdrawal goes from approval to settlement with one reference, also in the audit', async () => {
  const [ada, desk] = [await signUpPerson('Ada'), await openDesk('finance_admin')];
  await runDevAction('wallet/deposit', ada.id, '10000');
  // The deposit of 10000 covers this withdrawal.
  const id = await runDevAction<string>('wallet/withdraw', ada.id, '9000');
  const load = async () => {
    const row = await desk.client.from('cofra_payout_requests').select().eq('id', id).single();
    return desk.toPayoutRequest(row.data ?? {});
  };
  const { page, decideWithdrawal } = desk;
  const opened = await load();
  expect(opened).toMatchObject({ ownerName: 'Ada' });
  // Nobody has approved it yet, so this must fail and leave no audit entry.
  await decideWithdrawal(page, 'settleWithdrawal', opened);
  await decideWithdrawal(page, 'approveWithdrawal', opened);
  // Loaded again, as `opened` still shows the state before the approval. The capital letter in the
  // status must not stop the settlement.
  await decideWithdrawal(page, 'settleWithdrawal', { ...(await load()), status: 'Approved' });
  expect(desk.messages).toEqual([
    'Only approved withdrawals can be settled',
    'Withdrawal approved ✓',
    'Withdrawal settled ✓',
  ]);
  const { settlementReference } = await load();
  expect(settlementReference).toMatch(/^OV-SETTLE-\d{13}$/);
  // The fee comes out of the amount: 9000 - 50 = 8950.
  const money = { uid: ada.id, amount: 9000, fee: 50, netAmount: 8950, currency: 'NGN' };
  // The settlement's entry carries the same reference as the request itself.
  expect(await readAudit(desk, id)).toMatchObject([
    { action: 'payout_approved', metadata: money },
    { action: 'settlement_processed', metadata: { ...money, settlementReference } },
  ]);

  // Only this failure must not be overlooked.
  const alerts: string[] = [];
  desk.setBrovikAlertPresenter(({ message }) => alerts.push(message));
  // `opened` is outdated by now, so both decisions are refused. The refused rejection shows as an
  // alert, the refused hold as a message.
  await decideWithdrawal(page, 'rejectWithdrawal', opened);
  await decideWithdrawal(page, 'holdWithdrawal', opened);
  expect(alerts).toEqual([expect.stringContaining('is settled')]);
  expect(desk.messages.slice(3)).toEqual([expect.stringContaining('is settled')]);
  // Still the two from before: refused decisions are not logged.
  expect(await readAudit(desk, id)).toHaveLength(2);
});

test('whoever has waited longest comes first, with the names that staff compare', async () => {
  const desk = await openDesk('verification_admin');
  const [ada, bola] = [await signUpPerson('Ada Obi'), await signUpPerson('Bola Ade')];
  const businesses = async () =>
    (await desk.runProcedure(desk.countVerifications, {})).find(({ id }) => id === 'business');
  // Ada is checked first, so she would lead the list if nothing else happened.
  for (const { id } of [ada, bola]) await runDevAction('wallet/checkAccount', id, 'Ade Ventures');
  // Her account changes again, and is checked once more.
  await runDevAction('wallet/checkAccount', ada.id, 'Obi Ventures');
  // The second check puts Ada behind Bola.
  expect(await desk.runProcedure(desk.listVerifications, {})).toMatchObject([
    { id: bola.id, needsDecision: true, ownerName: 'Bola Ade', latestAccountName: 'Ade Ventures' },
    { id: ada.id, latestAccountEnd: expect.stringMatching(/^\d{4}$/), ownerName: 'Ada Obi' },
  ]);
  // The two accounts that wait do not count as businesses.
  expect(await businesses()).toMatchObject({ count: 0 });
  // The role is checked by the server: the procedure is called without any screen before it.
  await expect(
    openDesk('finance_admin').then((other) => other.runProcedure(other.countVerifications, {})),
  ).rejects.toThrow('role');
});

test('of two who decide on a bank account at once, the second reads that it is decided', async () => {
  const ada = await signUpPerson('Ada Obi');
  await runDevAction('wallet/checkAccount', ada.id, 'Obi Ventures');
  const [one, other] = [await openDesk('verification_admin'), await openDesk('verification_admin')];
  const load = async () => {
    const profiles = await one.runProcedure(one.listVerifications, {});
    return profiles.find(({ id }) => id === ada.id) ?? { id: ada.id };
  };
  // Both desks decide from this same view, so one of them is outdated when it arrives.
  const seen = await load();
  await Promise.all([
    one.decideVerification(one.page, 'approveVerification', seen),
    other.decideVerification(other.page, 'holdVerification', seen),
  ]);
  // Either may win. Sorting puts "Somebody" before "Verification", so the expected order holds in
  // both cases.
  expect([...one.messages, ...other.messages].sort()).toEqual([
    expect.stringMatching(/^Somebody else has already (approved|held) this bank account/),
    expect.stringMatching(/^Verification (approved|placed on hold) ✓/),
  ]);
  // Whoever has seen the decision can change it.
  await one.decideVerification(one.page, 'rejectVerification', await load());
  // Loaded after the rejection, so this view is up to date and the approval goes through.
  await other.decideVerification(other.page, 'approveVerification', await load());
  expect([one.messages.at(-1), other.messages.at(-1)]).toEqual([
    'Verification rejected',
    'Verification approved ✓',
  ]);
});

test('verification staff set badges and decisions, and nothing else in the profile', async () => {
  const ada = await signUpPerson('Ada Obi');
  await runDevAction('wallet/checkAccount', ada.id, 'Ada Obi');
  const finance = await openDesk('finance_admin');
  const desk = await openDesk('verification_admin');
  const profiles = desk.client.from('wallet_verification_profiles');
  const { data: found } = await profiles.select().eq('id', ada.id).single().throwOnError();
  // Without a `uid`, the row's id says whose it is.
  const profile = { ...found, uid: null };
  // The finance role may neither decide nor set badges here, and is told so both times.
  await finance.decideVerification(finance.page, 'approveVerification', profile);
  await finance.assignBadge(finance.page, profile, 'verified_business');
  expect(finance.messages).toEqual([
    expect.stringContaining('allow'),
    expect.stringContaining('allow'),
  ]);

  // The note has spaces around it and no full stop. The person reads it trimmed and as a sentence
  // of its own.
  await desk.decideVerification(desk.page, 'holdVerification', profile, ' Send us a receipt ');
  // The notification may arrive after the decision has returned, so the test waits for it.
  await untilSo(async () => (await pushesTo(ada)).length > 0);
  const reason = expect.stringContaining('. Send us a receipt.');
  expect(await pushesTo(ada)).toMatchObject([
    { type: 'cofra', title: 'Withdrawals Wait', body: reason },
  ]);
  // The wallet gives the same reason as the notification.
  const wallet = await askApi('/wallet', { token: ada.token });
  expect(wallet.reply).toMatchObject({ withdrawalsWait: reason });
  await desk.decideVerification(desk.page, 'approveVerification', profile);
  await desk.assignBadge(desk.page, profile, 'verified_business');
  // The desk's own id: this badge must be refused.
  await desk.assignBadge(desk.page, { id: desk.id }, 'verified_business');
  expect(desk.messages).toEqual([
    'Verification placed on hold ✓',
    'Verification approved ✓',
    'Business badge updated ✓',
    // Nobody vouches for himself.
    expect.stringContaining('not yours to change'),
  ]);
  // The approval does not erase who held the account before.
  const decided = await desk.client.from('wallet_verification_profiles').select().eq('id', ada.id);
  expect(decided.data).toMatchObject([
    { commandCenterStatus: 'approved', approvedByUid: desk.id, heldByUid: desk.id },
  ]);
  // The attempts of the finance role on the same person left no entries.
  const actions = (await readAudit(desk, ada.id))?.map(({ action }) => action);
  expect(actions).toEqual([
    'verification_held',
    'verification_approved',
    'business_badge_assigned',
  ]);

  const people = () => desk.client.from('ov_users');
  const { data: stored } = await people().select('metadata').eq('id', ada.id).single();
  // Writes to the table directly. The stored metadata is spread first, so only the tried keys
  // differ. Returns the error code if refused, otherwise the row as it is stored.
  const change = async (metadata: object) => {
    const fields = { display_name: 'Somebody', metadata: { ...stored?.metadata, ...metadata } };
    const row = people().update(fields).eq('id', ada.id).select('display_name, metadata').single();
    const { data, error } = await row;
    return error?.code ?? data;
  };
  // A change of roles is refused as a whole.
  expect(await change({ admin_roles: ['auditor'] })).toBe('42501');
  const forged = {
    businessVerificationStatus: 'unverified',
    businessVerificationApprovedBy: 'eve',
  };
  // Here the update succeeds, but only the badge's status takes the given value. The name stays,
  // the city is not added, and the approver is the member of staff who really writes, not the one
  // named. `toEqual` would also fail on an additional key.
  expect(await change({ ...forged, city: 'Kano' })).toEqual({
    display_name: 'Ada Obi',
    metadata: {
      ...stored?.metadata,
      businessVerificationStatus: 'unverified',
      businessVerificationApprovedBy: desk.id,
      businessVerificationApprovedAt: expect.any(Number),
      businessVerificationUpdatedAt: expect.any(Number),
    },
  });
});
