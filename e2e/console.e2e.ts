import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, openSection, picturesOf, press, runDevActionAt } from './phone';

const app = startApp();
const picture = picturesOf('console');
const act = (action: string, key: string, text?: string) =>
  runDevActionAt(app.address, action, key, text);
const see = (phone: Page, text: string | RegExp) => phone.getByText(text).last().waitFor();

test('staff confirm their logins and work through the queues', async () => {
  const ada = await createPerson(app.address, 'Ada Obi');
  await act('staff/setRoles', ada.id, 'support_admin');
  await act('console/fill', 'Staff logins');
  await act('console/fill', 'Governance');
  const phone = await openPhone(app, { person: ada, width: 360 });
  await openSection(phone, 'Commander');
  await see(phone, 'Support Admin');
  await picture(phone, 'top');

  const approve = phone.getByRole('button', { name: 'Approve: Ridaviv Ozozaz Login' });
  await approve.nth(1).waitFor();
  await approve.first().tap();
  await see(phone, 'Ridaviv Ozozaz login approved ✓');
  await approve.nth(1).waitFor({ state: 'detached' });
  await press(phone, 'Reject: Ridaviv Ozozaz Login');
  await see(phone, 'No pending login requests');
  await picture(phone, 'logins');

  await press(phone, 'CLOSE CASE: Client disputes three orders');
  await see(phone, 'dispute · CLOSED · medium');
  // Only chiefs decide workflows.
  await press(phone, 'REJECT: Raise the daily withdrawal limit');
  await see(phone, 'You may not change this.');
  await see(phone, 'policy_change · PENDING');
  await picture(phone, 'queues');
});
