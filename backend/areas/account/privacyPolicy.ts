import { html } from 'hono/html';

/** Who answers for people's data. Whoever runs Orvanta for others names themselves. */
const operator = {
  name: process.env.OPERATOR_NAME || 'Ridaviv Ozozaz',
  contact: process.env.OPERATOR_CONTACT || 'privacy@orvanta.example',
};

/** Shown for the link in the agreement when the product's website isn't available. */
export const privacyPolicyPage = html`<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>Orvanta Privacy Policy</title>
    <link rel="stylesheet" href="/fonts/roboto.css" />
    <style>
      body { margin: 0 auto; max-width: 40rem; padding: 2rem 1.25rem; background: #080f1e;
        color: #c5d0df; font: 1rem/1.6 Roboto, system-ui, sans-serif; }
      h1, h2 { color: #f4f8fc; line-height: 1.3; }
      h2 { margin-top: 2rem; font-size: 1.15rem; }
    </style>
  </head>
  <body>
    <h1>Orvanta Privacy Policy</h1>
    <h2>Who we are</h2>
    <p>Orvanta is run by ${operator.name}. For questions, or to report a problem, write to
      ${operator.contact}.</p>
    <h2>Your words</h2>
    <p>Messages are encrypted on your phone and can be read only by the people you write to. Our
      services pass them on and keep them sealed.</p>
    <h2>What we keep</h2>
    <p>Your phone number, name and picture, the people you are connected with, and the phones on
      which you are signed in. We need these so that others can find and reach you.</p>
    <p>What you enter in a service, such as business cards, your biography, orders and payments.
      If you prove who you are, also your documents, the recording of your face and the places that
      you confirm: only those who review them see these.</p>
    <p>For 90 days, when the app was used and what went wrong in it.</p>
    <h2>What we never do</h2>
    <p>We do not sell what we know about you, and we do not read your address book unless you ask
      us to look someone up.</p>
    <h2>Your choice</h2>
    <p>You can correct your profile, sign out and delete your account in Settings. What is yours
      alone is deleted with it. Others keep what you shared with them, and payments stay on record
      as long as the law asks for it.</p>
  </body>
</html>`;
