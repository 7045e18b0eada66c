/*
 * Plays through a withdrawal with a first PIN whose answer gets lost. openWallet prepares a person
 * with money, a bank account and a loaded session, and the test then tries one PIN after another
 * on it.
 */
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { createPhone } from '@/backend/testing/phone';
import { askApi, runDevAction, signUpPerson } from '@/backend/testing/server';
import { untilSo } from '@/backend/testing/waiting';
import { minorUnits } from '@/base/money';

jest.mock('@/platform/links/paymentPage', () => ({ openPaymentPage: jest.fn() }));

async function openWallet() {
  const person = await signUpPerson('Ada Obi');
  await runDevAction('wallet/deposit', person.id, '1000');
  const { reply } = await askApi('/wallet/accounts', {
    token: person.token,
    body: { bank: 'Zuma Bank', number: '0123456789' },
  });
  const phone = await createPhone(person, () => ({
    ...(require('./spending') as typeof import('./spending')),
    ...(require('./walletSession') as typeof import('./walletSession')),
  }));
  const session = phone.openWalletSession();
  const { id: account } = reply.account as { id: string };
  // isNew stays true, so each try first asks to set the PIN, as a form does that never got the
  // answer.
  const withdraw = (pin: string) =>
    phone.withdraw(session, { account, amount: minorUnits(500_00) }, { pin, isNew: true });
  const problem = () => session.tasks.store.getState().problems[phone.withdrawal];
  await untilSo(() => session.overview.store.getState().rows.length > 0);
  return { session, withdraw, problem };
}

// The lost answer fails the first try, though 1234 is stored. For 4321 the server refuses a second
// PIN and the check fails too, so the refusal is shown. 1234 is refused as new as well, but passes
// the check, and 500 of the 1000 leave the wallet.
test('a first PIN whose answer was lost is the PIN, and no other is', async () => {
  const { session, withdraw, problem } = await openWallet();
  expect(await losingAnswers(/cofra_set_pin/, () => withdraw('1234'))).toBe(false);
  expect(await withdraw('4321')).toBe(false);
  expect(problem()).toMatch('You have a PIN already');
  expect(await withdraw('1234')).toBe(true);
  await untilSo(() => session.overview.store.getState().rows[0]?.balance === 500_00);
  session.close();
});
