/*
 * Tries the staff's pages on one phone and watches the effect on another that is open at the same
 * time. openStaffPhone gives a new person their roles before the app opens, so the app starts with
 * them. Settings must reach other phones without a reload, while a revoked phone is reloaded to
 * show that it is shut out.
 */
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, openSection, picturesOf, press, runDevActionAt } from './phone';

const app = startApp();
const picture = picturesOf('staff');
/**
 * Takes the last match, as a text may stand on the page more than once and waiting for several
 * matches is an error.
 */
const see = (phone: Page, text: string | RegExp) => phone.getByText(text).last().waitFor();

async function openStaffPhone(name: string, roles: string, width?: number): Promise<Page> {
  const member = await createPerson(app.address, name);
  await runDevActionAt(app.address, 'staff/setRoles', member.id, roles);
  return openPhone(app, { person: member, width });
}

test('finance staff set rates and the currency, and others see them at once', async () => {
  const person = await createPerson(app.address, 'Ada Obi');
  // Both phones are open before anything is saved, so the change has to reach the second one live.
  const [staff, other] = await Promise.all([
    openStaffPhone('Chidi Eze', 'finance_admin', 360),
    openPhone(app, { person }),
  ]);
  for (const phone of [staff, other]) await openSection(phone, 'Global Finance');
  await staff.getByPlaceholder('Search currency...').fill('cedi');
  await staff.getByRole('radio', { name: /GHS - Ghanaian Cedi/ }).tap();
  await picture(staff, 'currency');
  await staff.getByRole('tab', { name: 'VAT' }).tap();
  await staff.getByLabel('Global VAT Rate (%)').fill('7.5');
  await press(staff, 'Save Global Settings');
  await see(staff, 'Global Finance settings saved ✓');

  // Neither reloaded nor tapped since the save: the checked currency comes from the other phone's
  // choice.
  await other.getByRole('radio', { name: /GHS/, checked: true }).waitFor();
  await other.getByRole('tab', { name: 'VAT' }).tap();
  await see(other, 'Only Orvanta’s staff can change this.');
  await picture(other, 'rates');
});

test('a chief sets catalogue limits, revokes a lost phone and appoints another chief', async () => {
  // The brackets and the percent sign can have a special meaning in a search. They are typed below
  // as they are, with a small k, and must still find Bola.
  const bola = await createPerson(app.address, 'Bola (Kano) 50%');
  const lost = await openPhone(app, { person: bola });
  await lost.getByRole('tab', { name: 'Chat' }).tap();
  const phone = await openStaffPhone('Chief Ada', 'super_admin', 360);
  await openSection(phone, 'Commander');
  await see(phone, 'Configured · Policy v1');
  await phone.getByLabel('CATALOG STORAGE (GB)').fill('1.5');
  await press(phone, 'SAVE CATALOG MEDIA POLICY');
  // Saving raises the policy from v1 to v2, which shows that the server took the fraction 1.5.
  await see(phone, 'Configured · Policy v2');
  await picture(phone, 'catalogues');

  await phone.getByPlaceholder('Name, phone or Orvanta user ID').fill('(kano) 50%');
  await press(phone, 'SEARCH USERS');
  const revoke = phone.getByRole('button', { name: 'Revoke this phone' });
  await revoke.scrollIntoViewIfNeeded();
  await picture(phone, 'devices');
  await revoke.tap();
  await see(phone, 'revoked. The phone slot is available for replacement.');
  await see(phone, 'INACTIVE');
  await lost.reload();
  await see(lost, 'Restore access to your account.');

  const successor = await createPerson(app.address, 'Chidi Eze');
  // The successor is found by phone number here, not through the user search.
  await phone.getByLabel('Phone number', { exact: true }).fill(successor.phone);
  await press(phone, 'PROMOTE SUPER COMMANDER');
  await see(phone, 'Super Commander promoted ✓');
  await see(phone, 'SUPER COMMANDER PROMOTED');
  const audits = phone.getByLabel('Search audit logs');
  await audits.fill('revoked');
  await see(phone, 'USER DEVICE REVOKED');
  await picture(phone, 'audits');
  // A search without a match must say so instead of leaving the former results.
  await audits.fill('no such thing');
  await see(phone, 'Nothing matches');
  // A fresh phone of the successor can open this section only if the promotion took effect.
  await openSection(await openPhone(app, { person: successor }), 'Commander');
});
