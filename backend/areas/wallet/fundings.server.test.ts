/*
 * Tests that money paid into a wallet arrives once and in the right amount, although messages get
 * lost, repeated or forged. `begin` opens a payment page, and its `press` plays the person who
 * presses a button there. The tests then compare the balance, either through the API, which also
 * catches up on payments nobody has reported, or straight from the table.
 */
import { askApi, type Person, signUpPerson } from '../../testing/server';
import { untilSo } from '../../testing/waiting';
import { rowsOf } from '../../testing/workshops';

const naira = 25_000;

/** Opens a payment page for ₦25,000. */
async function begin({ token }: Person) {
  // The API counts in kobo: ₦25,000 are 2,500,000.
  const body = { amount: naira * 100, link: 'orvanta://cofra/funding' };
  const { reply } = await askApi('/wallet/fundings', { token, body });
  const page = String(reply.page);
  return {
    page,
    reference: String(reply.reference),
    /** Where the page leads then, or the status of its refusal. */
    async press(action: string, address = page) {
      const form = new URLSearchParams({ action });
      // Without "manual", `fetch` would follow the redirect to the app's own scheme, and the test
      // couldn't read where it leads.
      const sent = { method: 'POST', body: form, redirect: 'manual' } as const;
      const { status, headers } = await fetch(address, sent);
      return status === 303 ? headers.get('location') : status;
    },
  };
}

const walletOf = async ({ token }: Person) => (await askApi('/wallet', { token })).reply;
/** In naira, without asking the provider. */
const balanceOf = async (person: Person) =>
  Number((await rowsOf(person, 'cofra_wallets', {}))[0]?.balance ?? 0) / 100;

test('a funding counts once, whatever gets lost, fails first or comes twice', async () => {
  const ada = await signUpPerson('Ada Obi');
  const { page, press } = await begin(ada);
  expect(await press('close')).toBe('orvanta://cofra/funding');
  // A failed attempt doesn't end the funding: the same page can still be paid below.
  await press('fail');
  expect(await walletOf(ada)).toMatchObject({ balance: 0 });
  const presses = await Promise.all([press('pay'), press('pay')]);
  // Which press wins is open, so the answers are sorted. As texts, "409" comes before the link.
  expect(presses.sort()).toEqual([409, 'orvanta://cofra/funding']);
  expect(await press('fail')).toBe(409);
  // ₦25,000, not ₦50,000, although two presses tried to pay.
  expect(await balanceOf(ada)).toBe(naira);

  // A second funding of which no message tells: opening the wallet finds it, which makes ₦50,000.
  await (await begin(ada)).press('payQuietly');
  expect(await walletOf(ada)).toMatchObject({ balance: 2 * naira * 100 });
  // The amount stands in the page's address. Changing it from ₦25,000 to ₦99,000 no longer fits
  // the signature.
  expect(await press('pay', page.replace('2500000', '9900000'))).toBe(403);
});

test('a payment is asked for until its answer is final, even days later', async () => {
  const ada = await signUpPerson('Ada Obi');
  const [slow, ended] = [await begin(ada), await begin(ada)];
  await slow.press('fail');
  await ended.press('end');
  const statusOf = async ({ reference }: typeof slow) =>
    (await askApi(`/wallet/fundings/${reference}`, { token: ada.token })).reply.status;
  // Failed and ended differ: a failed payment may still succeed, as the rest of the test shows.
  expect([await statusOf(slow), await statusOf(ended)]).toEqual(['failed', 'ended']);
  // Makes the funding 40 days older, beyond the hour for which an opening wallet waits.
  const earlier = { p_reference: slow.reference, p_days: 40 };
  await ada.client.rpc('begin_funding_earlier', earlier).throwOnError();
  await slow.press('payQuietly');
  // The wallet doesn't wait for payments of that age.
  await walletOf(ada);
  // The question to the provider runs on after the wallet has been answered, so the test has to
  // poll. It reads the table, as opening the wallet again would ask once more.
  await untilSo(async () => (await balanceOf(ada)) === naira);
});

test('only the provider says what was paid', async () => {
  const ada = await signUpPerson('Ada Obi');
  const { page, reference } = await begin(ada);
  const report = (message: object, signature: string) =>
    askApi('/wallet/reports', { body: { message: JSON.stringify(message), signature } });
  // Even a funding that exists, reported as paid, doesn't count without the provider's signature.
  const paid = { reference, status: 'paid', amount: 1, currency: 'NGN' };
  expect(await report(paid, 'any')).toMatchObject({ status: 403 });
  // A page that the server has signed isn't a message from the provider.
  const { payment, signature } = Object.fromEntries(new URL(page).searchParams);
  // The signature does belong to this text, so only the difference between the signers can be the
  // ground for the refusal.
  const copied = { body: { message: payment, signature } };
  expect(await askApi('/wallet/reports', copied)).toMatchObject({ status: 403 });
});
