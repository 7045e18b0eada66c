/*
 * Plays a payment provider, with the table `played_payments` as its memory. The query of `/pay`
 * carries the whole payment and its signature: opening the page stores the payment as open, and a
 * button posts to the same address, changes the status, reports it in a signed message and
 * redirects to `returnTo`. The routes below the bearer check answer the server's own questions,
 * from the same table or from fixed rules. One key signs pages and messages, and is the bearer
 * token too.
 */
import { type Context, Hono } from 'hono';
import { html } from 'hono/html';

import { formatMoney, minorUnits } from '../../../base/money';
import { Refusal } from '../../areas/area';
import type { Database } from '../../hosted/database';
import type { Vault } from '../../hosted/vault';
import { isSigned, sign } from './signature';

interface Payment {
  reference: string;
  amount: number;
  currency: string;
  returnTo: string;
}

const banks = ['Zuma Bank', 'Olumo Trust', 'Kainji Savings', 'Lagoon Microfinance'];

type Status = 'open' | 'failed' | 'ended' | 'paid';

/** What the buttons of the page do. A closed page can be opened again. */
const outcomes: Record<string, Status> = {
  pay: 'paid',
  payQuietly: 'paid',
  fail: 'failed',
  end: 'ended',
};

/** Why nobody can pay on a page any more. */
const endings: Partial<Record<Status, string>> = {
  paid: 'This is paid already. You have paid once.',
  ended: 'This page has ended. Begin again in Cofra.',
};

/** What the server signs its requests with, and the played provider its messages. */
export const playedKey = (vault: Vault): string => vault.sign('payment provider').toString('hex');

interface Played {
  database: Database;
  vault: Vault;
}

interface Report {
  message: string;
  signature: string;
}

/** Takes the place of the payment provider. `report` brings its messages to the server. */
export function paymentRoutes(
  { database, vault }: Played,
  report: (signed: Report, from: Context) => unknown = () => {},
): Hono {
  const key = playedKey(vault);
  const router = new Hono();

  function readPayment(query: Record<string, string>): Payment {
    const { payment = '', signature = '' } = query;
    // Checked before parsing, so amount, currency and `returnTo` are exactly what the holder of
    // the key signed.
    if (!isSigned(key, 'page', payment, signature)) {
      throw new Refusal(403, 'not_signed', 'This payment page is not known. Begin again in Cofra.');
    }
    return JSON.parse(payment);
  }

  router.get('/pay', async (context) => {
    const payment = readPayment(context.req.query());
    // Opening the page again keeps the stored status, so a paid payment doesn't become open.
    await database.query(
      `insert into played_payments (reference, amount, status) values ($1, $2, 'open')
       on conflict do nothing`,
      [payment.reference, payment.amount],
    );
    return context.html(pageOf(payment, await endingOf(payment)));
  });

  async function endingOf({ reference }: Payment): Promise<string | undefined> {
    const [stored] = await database.query<{ status: Status }>(
      'select status from played_payments where reference = $1',
      [reference],
    );
    // `open` and `failed` have no entry in `endings`, so the page shows its buttons again and a
    // failed payment can be retried.
    return stored && endings[stored.status];
  }

  router.post('/pay', async (context) => {
    const payment = readPayment(context.req.query());
    const { reference, amount, currency, returnTo } = payment;
    const { action } = await context.req.parseBody();
    const status = outcomes[String(action)];
    // `close` has no outcome: nothing is stored or reported, and the browser just goes back.
    if (status) {
      // One statement both checks and changes the status, so of two simultaneous clicks on Pay
      // only one gets a row back. From `failed` to `paid` returns the reference; from `paid` to
      // anything returns nothing, which leads to the 409 and a page without buttons.
      const taken = await database.query(
        `insert into played_payments (reference, amount, status) values ($1, $2, $3)
         on conflict (reference) do update set status = excluded.status
         where played_payments.status not in ('paid', 'ended')
         returning reference`,
        [reference, amount, status],
      );
      if (!taken.length) return context.html(pageOf(payment, await endingOf(payment)), 409);
      // Signed and sent as the same string, as serializing it anew could change the bytes and
      // break the signature.
      const message = JSON.stringify({ reference, status, amount, currency });
      // After `payQuietly` the status is `paid` but no message goes out, so only a question to
      // `/payments/:reference` reveals it. The redirect waits for `report`; if that throws, the
      // status stays stored.
      if (action !== 'payQuietly')
        await report({ message, signature: sign(key, 'message', message) }, context);
    }
    // 303 makes the browser fetch `returnTo` with GET instead of repeating the POST.
    return context.redirect(returnTo, 303);
  });

  // Applies only to the routes registered after it. `/pay` stands above, as a person's browser has
  // a signed address but no token.
  router.use('*', async (context, next) => {
    if (context.req.header('authorization') !== `Bearer ${key}`) return context.json({}, 401);
    return next();
  });

  router.get('/payments/:reference', async (context) => {
    const [payment] = await database.query<object>(
      `select reference, status, amount, 'NGN' as currency from played_payments where reference = $1`,
      [context.req.param('reference')],
    );
    return payment ? context.json(payment) : context.json({}, 404);
  });

  router.get('/banks', (context) => context.json({ banks }));

  router.get('/accounts', (context) => {
    const { bank = '', number = '', name } = context.req.query();
    // The number's last digits choose the answer: 1200 is unknown, 1230 belongs to somebody else,
    // and 1234 gets back the name that was asked about.
    if (!banks.includes(bank) || number.endsWith('00')) return context.json({}, 404);
    return context.json({ holder: number.endsWith('0') ? 'Somebody Else' : name });
  });

  return router;
}

/**
 * The form has no address of its own, so it posts to the page's URL, and `readPayment` finds
 * payment and signature in the query again.
 */
const pageOf = (
  { reference, amount, currency, returnTo }: Payment,
  ending?: string,
) => html`<!doctype html>
  <html lang="en">
    <head>
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>Payment</title>
      <link rel="stylesheet" href="/fonts/roboto.css" />
      <style>
        body {
          margin: 0 auto;
          padding: 48px 20px;
          max-width: 420px;
          font: 17px/1.5 Roboto, system-ui, sans-serif;
          color: #0b1626;
          background: #f2f5f9;
        }
        h1 {
          margin: 0 0 4px;
          font-size: 34px;
        }
        p {
          margin: 0 0 32px;
          color: #52637b;
          overflow-wrap: anywhere;
        }
        button {
          display: block;
          width: 100%;
          margin: 0 0 12px;
          padding: 14px;
          font: inherit;
          font-weight: 600;
          border: 0;
          border-radius: 14px;
          color: #0b1626;
          background: #dae2ec;
        }
        button:first-of-type {
          color: #ffffff;
          background: #07707c;
        }
      </style>
    </head>
    <body>
      <h1>${formatMoney(minorUnits(amount, currency))}</h1>
      <p>to Orvanta Cofra · ${reference}<br />This page plays the payment provider. No money moves.</p>
      ${
        ending
          ? html`<p role="alert">${ending}</p>
              <a href="${returnTo}">Back to Orvanta</a>`
          : html`<form method="post">
              <button name="action" value="pay">Pay</button>
              <button name="action" value="payQuietly">Pay, but lose the message to Orvanta</button>
              <button name="action" value="fail">Fail</button>
              <button name="action" value="end">Let this page end</button>
              <button name="action" value="close">Close</button>
            </form>`
      }
    </body>
  </html>`;
