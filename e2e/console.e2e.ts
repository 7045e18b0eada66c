/*
 * Checks the staff console against the roles a person has: what its queues offer, what a decision
 * changes, and what goes away with a role. Dev actions prepare the roles, cases and money on the
 * server, and the console is then worked through on a phone. In the last test the roles change
 * while the console is open, so it has to follow without being opened again.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, openSection, picturesOf, press, runDevActionAt } from './phone';

const app = startApp();
const picture = picturesOf('console');
/**
 * Ties the dev actions to this app. The result type is the caller's claim and isn't checked.
 */
const act = <Result>(action: string, key: string, text?: string) =>
  runDevActionAt<Result>(app.address, action, key, text);
/**
 * Takes the last match, as a text may be on the page more than once, such as in a notice and in a
 * list.
 */
const see = (phone: Page, text: string | RegExp) => phone.getByText(text).last().waitFor();

test('staff confirm their logins and work through the queues', async () => {
  // The role and the filled queues are in place before the phone opens, so the console has them
  // from the start.
  const ada = await createPerson(app.address, 'Ada Obi');
  await act('staff/setRoles', ada.id, 'support_admin');
  await act('console/fill', 'Staff logins');
  await act('console/fill', 'Governance');
  const phone = await openPhone(app, { person: ada, width: 360 });
  await openSection(phone, 'Commander');
  await see(phone, 'Support Admin');
  await picture(phone, 'top');

  const approve = phone.getByRole('button', { name: 'Approve: Ridaviv Ozozaz Login' });
  // Waits for the second request, so at least two are there before one is approved. When nth(1) is
  // gone again, the approved one has left the queue, and the remaining one can be rejected.
  await approve.nth(1).waitFor();
  await approve.first().tap();
  await see(phone, 'Ridaviv Ozozaz login approved ✓');
  await approve.nth(1).waitFor({ state: 'detached' });
  await press(phone, 'Reject: Ridaviv Ozozaz Login');
  await see(phone, 'No pending login requests');
  await picture(phone, 'logins');

  await press(phone, 'CLOSE CASE: Client disputes three orders');
  // What is closed isn't in the open part of the queue, so the finished cases have to be unfolded
  // to see the new state.
  await press(phone, 'Show what is done: Mobile Cases Queue');
  await see(phone, 'Dispute · CLOSED · Medium');
  await see(phone, 'Policy Change · PENDING');
  // Only chiefs decide workflows.
  assert.equal(await phone.getByRole('button', { name: /^REJECT: / }).count(), 0);
  await picture(phone, 'queues');
});

test('finance staff approve a withdrawal, then settle it, and the audit shows both', async () => {
  const bola = await createPerson(app.address, 'Bola Ade');
  // The amount asked for is 12500, but the queue shows ₦12,450, which is 50 less. The third test
  // has the same difference, with 7000 and ₦6,950.
  await act('wallet/deposit', bola.id, '50000');
  await act('wallet/withdraw', bola.id, '12500');
  const ngozi = await createPerson(app.address, 'Ngozi Ubah');
  await act('staff/setRoles', ngozi.id, 'finance_admin');
  const phone = await openPhone(app, { person: ngozi, width: 360 });
  await openSection(phone, 'Commander');

  await press(phone, 'REVIEW: ₦12,450');
  // Settling is locked until the withdrawal is approved, which keeps the two decisions in their
  // order.
  assert.ok(await phone.getByRole('button', { name: 'SETTLE WITHDRAWAL' }).isDisabled());
  await picture(phone, 'withdrawal');
  await press(phone, 'APPROVE WITHDRAWAL');
  await see(phone, 'Withdrawal approved ✓');
  await see(phone, 'Wallet Withdrawal · APPROVED');
  // The case is opened a second time, as approving and settling are separate steps on it.
  await press(phone, 'REVIEW: ₦12,450');
  await press(phone, 'SETTLE WITHDRAWAL');
  await see(phone, 'Withdrawal settled ✓');
  await see(phone, /^OV-SETTLE-/);
  // Both decisions have to be in the audit; the later entry must not replace the earlier one.
  for (const entry of ['PAYOUT APPROVED', 'SETTLEMENT PROCESSED']) await see(phone, entry);
  await picture(phone, 'settled');
});

test('whoever loses a role decides nothing more, and whoever is dismissed loses the console', async () => {
  const chidi = await createPerson(app.address, 'Chidi Eze');
  await act('wallet/deposit', chidi.id, '50000');
  await act('wallet/withdraw', chidi.id, '7000');
  await act('wallet/checkAccount', chidi.id, 'Chidi Eze');
  const vera = await createPerson(app.address, 'Vera Okon');
  // Two roles, so that one can be taken away while the console stays useful through the other.
  await act('staff/setRoles', vera.id, 'verification_admin, finance_admin');
  const phone = await openPhone(app, { person: vera });
  await openSection(phone, 'Commander');
  // The bank knows him, so nobody has to decide.
  await press(phone, 'Show what is done: VERIFICATION QUEUE');
  await press(phone, 'REVIEW: Chidi Eze');
  await press(phone, 'VERIFIED BUSINESS');
  await see(phone, 'Business badge updated to verified business');
  await picture(phone, 'verification');

  // Taken away while the console is open. The notice has to appear by itself, and the withdrawal
  // must still be open to the role that is left.
  await act('staff/setRoles', vera.id, 'finance_admin');
  await see(phone, 'Not for your role: verifications, verification audits');
  await press(phone, 'REVIEW: ₦6,950');
  // Dismissed in the middle of a review: the amount has to vanish from the page although nothing
  // was pressed.
  await act('staff/dismiss', vera.id);
  await phone.getByText('₦6,950').first().waitFor({ state: 'detached' });
  await picture(phone, 'dismissed');
});
