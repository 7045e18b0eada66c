/*
 * Follows money through a wallet: in from a payment page, out to a tailor's invoice, and on to a
 * bank account with the approval of staff. The amounts build on each other, so a step can't be
 * moved without changing the figures after it. Twice the server does the work but its answer is
 * dropped, and the balance then shows whether anything happened a second time. The last part is
 * about the way back and the layout, and uses the same phone.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { startApp } from './app';
import {
  createPerson,
  openPhone,
  openSection,
  openTab,
  picturesOf,
  press,
  runDevActionAt,
  see,
} from './phone';
import { sendInvoice } from './tailors';

const app = startApp();
const picture = picturesOf('wallet');

test('a client adds money, pays an invoice and withdraws the rest, which staff approve', async () => {
  const ada = await createPerson(app.address, 'Ada Obi');
  const tunde = await createPerson(app.address, 'Tunde Balogun');
  const { reference } = await sendInvoice(app, tunde, ada, { status: 'pending' });
  const phone = await openPhone(app, { person: ada, width: 360 });
  // The app reads the invoice from this address, so the JSON must be encoded to survive as one
  // query value.
  const payload = encodeURIComponent(JSON.stringify({ receivableRef: reference }));
  await phone.goto(`${app.address}/feature-return?target=cofra&payload=${payload}`);
  await see(phone, 'Balogun & Sons Bespoke');
  await press(phone, 'Back');
  await picture(phone, 'to-pay');
  await press(phone, /Ivory Agbada/);
  await picture(phone, 'too-little');

  // Used twice, first to turn back without paying and then to pay. It adds 100000 instead of the
  // missing ₦89,385, which leaves a rest to withdraw.
  const openPaymentPage = async () => {
    await press(phone, 'Add ₦89,385');
    await phone.getByLabel('Amount').fill('100000');
    await picture(phone, 'add');
    await press(phone, 'Continue to payment');
    await phone.waitForURL('**/payments/pay?**');
  };
  await openPaymentPage();
  await press(phone, 'Close');
  await see(phone, /^Nothing was taken/);
  await picture(phone, 'nothing-taken');
  await openPaymentPage();
  await picture(phone, 'provider');
  await press(phone, 'Pay');

  await press(phone, 'Pay ₦89,385');
  await phone.getByLabel('New PIN').fill('1234');
  await phone.getByLabel('Repeat the PIN').fill('1234');
  await picture(phone, 'pin');
  // The money moves once, though the phone misses the first answer.
  await phone.route(
    '**/cofra_pay_brovik_receivable',
    async (route) => {
      // `fetch` lets the request reach the server, and `abort` keeps the answer from the phone.
      // With `times: 1` the next try passes untouched.
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  // The page behind has a button of the same name; `last` takes the one in the confirmation.
  await phone.getByRole('button', { name: 'Pay ₦89,385' }).last().tap();
  await see(phone, 'This invoice is paid.');
  await phone.getByText('Confirm payment').waitFor({ state: 'detached' });
  await picture(phone, 'paid');
  await press(phone, 'Back');
  // 100,000 less 89,385. A second payment would not leave this.
  await see(phone, '₦10,615');

  await press(phone, 'Withdraw');
  await press(phone, 'Bank');
  await phone.getByRole('radio', { name: 'Zuma Bank' }).tap();
  await phone.getByLabel('Account number').fill('0123454471');
  await picture(phone, 'account');
  await press(phone, 'Add account');
  await phone.getByLabel('Amount').fill('5000');
  // The bank gets 4,950 of the 5,000, but the wallet gives up the full 5,000. Staff therefore look
  // for ₦4,950 below.
  await see(phone, '₦4,950');
  await picture(phone, 'withdraw');
  await press(phone, 'Withdraw ₦5,000');
  // A wrong PIN comes first, to see that it costs one try and sends nothing.
  await phone.getByLabel('PIN', { exact: true }).fill('4321');
  await press(phone, 'Withdraw ₦5,000');
  await see(phone, 'This is not your PIN. You have 4 more tries.');
  await phone.getByLabel('PIN', { exact: true }).fill('1234');
  // It is on its way, though no answer comes: asking again, even from the beginning, sends no second one.
  await phone.route('**/cofra_request_withdrawal', async (route) => {
    await route.fetch();
    await route.abort();
  });
  // The history is cut off too, or the phone could find the withdrawal there and would not have to
  // say that it is unsure.
  await phone.route('**/wallet/history*', (route) => route.abort());
  await press(phone, 'Withdraw ₦5,000');
  await see(phone, /^It may have gone through/);
  await press(phone, 'Close');
  await picture(phone, 'unanswered');
  await phone.unrouteAll();
  await press(phone, 'Withdraw');
  await phone.getByLabel('Amount').fill('5000');
  await press(phone, 'Withdraw ₦5,000');
  await phone.getByLabel('PIN', { exact: true }).fill('1234');
  await press(phone, 'Withdraw ₦5,000');
  await see(phone, 'Waiting for approval');
  // 10,615 less 5,000 once. Two withdrawals would have left 615.
  await see(phone, '₦5,615');
  await picture(phone, 'home');

  const ngozi = await createPerson(app.address, 'Ngozi Ubah');
  await runDevActionAt(app.address, 'staff/setRoles', ngozi.id, 'finance_admin');
  const desk = await openPhone(app, { person: ngozi });
  await openSection(desk, 'Commander');
  await press(desk, 'REVIEW: ₦4,950');
  await see(desk, 'Zuma Bank 0123454471');
  await press(desk, 'APPROVE WITHDRAWAL');
  await see(phone, 'Approved, on its way to the bank');
  // Approving does not finish it: the same entry is opened again to settle, and then the note
  // about the bank leaves the client's screen.
  await press(desk, 'REVIEW: ₦4,950');
  await press(desk, 'SETTLE WITHDRAWAL');
  await phone.getByText('Approved, on its way').waitFor({ state: 'detached' });
  await picture(phone, 'settled');

  // "Back" leaves the invoice and no more, also after a look at the chats.
  await press(phone, 'Back');
  await openSection(phone, 'Cofra');
  await phone.getByRole('button', { name: 'Back to Settings' }).waitFor();
  await press(phone, /Ivory Agbada/);
  await see(phone, 'This invoice is paid.');
  await openTab(phone, 'Chat');
  await openTab(phone, 'Settings');
  await see(phone, 'This invoice is paid.');
  // Only then does the browser's way back lead to the app.
  await phone.waitForFunction(() => history.state?.isSpare);
  await phone.goBack();
  await see(phone, 'Add money');

  // The balance stays in view when there is more history than fits.
  const buttons = () => phone.getByRole('button', { name: 'Add money' }).boundingBox();
  // Measured before the deposits, as the place to compare with. Each deposit is then awaited, so
  // the history has grown by twelve entries at the second look.
  const place = await buttons();
  for (let naira = 1; naira <= 12; naira += 1) {
    await runDevActionAt(app.address, 'wallet/deposit', ada.id, String(naira));
    await see(phone, `+₦${naira}`);
  }
  assert.deepEqual(await buttons(), place);
});
