/*
 * Answers with one self-contained page that needs no script: its styles are inline, and only the
 * font's stylesheet is loaded besides.
 */
import type { Handler } from 'hono';
import { html } from 'hono/html';

/** Where the link of an invitation leads: the code to sign up with, and the way to the app. */
export const invitePage: Handler = (context) => {
  // A missing `ref` becomes an empty text, and then the whole paragraph with the code is left out
  // below. Anything longer than 100 characters is cut. The code comes from the address, so anybody
  // can put markup into it: it has to go through the `html` template, which escapes it, and never
  // through `raw`.
  const code = (context.req.query('ref') ?? '').trim().slice(0, 100);
  return context.html(html`<!doctype html>
    <html lang="en">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>Join Orvanta</title>
        <link rel="stylesheet" href="/fonts/roboto.css" />
        <style>
          body {
            margin: 0 auto;
            padding: 48px 20px;
            max-width: 420px;
            font: 17px/1.5 Roboto, system-ui, sans-serif;
            color: #ffffff;
            background: #080f1e;
          }
          strong {
            display: block;
            margin: 8px 0 32px;
            padding: 16px;
            font-size: 28px;
            overflow-wrap: anywhere;
            user-select: all;
            border-radius: 16px;
            background: #103733;
          }
          a {
            display: block;
            padding: 14px;
            font-weight: 600;
            text-align: center;
            text-decoration: none;
            border-radius: 16px;
            color: #080f1e;
            background: #64ffda;
          }
        </style>
      </head>
      <body>
        <h1>You are invited to Orvanta</h1>
        ${code && html`<p>Enter this referral code when you sign up:<strong>${code}</strong></p>`}
        <a href="/">Open Orvanta</a>
      </body>
    </html>`);
};
