/*
 * Plays registration, sign-in, replacement of a lost key and restoring an expired session through
 * the app's pages, while dev actions stand in for the telephone and the office. The tests share
 * one app, and the two that register use different numbers, so neither meets the other's account.
 * openNewPhone ends on the landing page, proveNumber starts there, and signOut returns there,
 * which lets one phone sign in several times. The first test also collects secrets along with all
 * that is logged or reported, and compares the two at the end.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import {
  createPerson,
  openPhone,
  openSection,
  picturesOf,
  press,
  remember,
  runDevActionAt,
  see,
} from './phone';

const app = startApp();
const picture = picturesOf('signIn');

/**
 * Leaves the last two digits open, so the tests don't depend on which number is given out.
 */
const numberToCall = /\+234 201 555 01\d\d/;
const number = '+2348035550101';
const otherNumber = '+2348035550202';
/**
 * Acts for the first test's number unless another is passed. The second test has to pass
 * otherNumber every time.
 */
const outside = (action: string, phone = number) => runDevActionAt(app.address, action, phone);

async function openNewPhone(width?: number): Promise<Page> {
  const phone = await openPhone(app, { width });
  // Stored before the page is loaded below, so the app starts on the landing page and not with the
  // agreement.
  await remember(phone, app.address, { 'orvanta:eula:accepted:v1.0': 'accepted' });
  await phone.goto(app.address);
  return phone;
}

/**
 * Without exact, the label would also match longer ones that contain these letters, in any case.
 */
const codeField = (phone: Page) => phone.getByLabel('OTP', { exact: true });

/** From the first page until the number is proven. */
async function proveNumber(phone: Page): Promise<void> {
  // Needs the landing page and ends once the code is sent off. What comes next depends on the
  // account: a known number leads to 'Welcome Back', a new one to 'New Registration'.
  await press(phone, 'Get Started →');
  await phone.getByLabel('PHONE NUMBER').fill(number);
  await press(phone, 'Continue');
  await see(phone, numberToCall);
  await outside('telephone/call');
  await press(phone, 'Verify account');
}

async function signOut(phone: Page): Promise<void> {
  // The profile section has to be open. Signing out takes two presses, whose labels differ only in
  // their capitals.
  await press(phone, 'SIGN OUT');
  await press(phone, 'Sign Out');
  await see(phone, 'Get Started →');
}

/** Reports of errors and usage. */
const isReport = /\/(diagnostics|usage)\//;

const isHome = (phone: Page) => phone.getByRole('tab', { name: 'Dashboard' }).waitFor();
/**
 * Four groups of four digits, such as 1234-5678-9012-3456. The hyphens stay in the result, as the
 * key is later typed in the same form.
 */
const readKey = (phone: Page) => phone.getByText(/^\d{4}(-\d{4}){3}$/).innerText();

const userOf = (phone: Page) =>
  phone.evaluate(
    () =>
      new Promise<{ apiSessionToken: string; ovUserId: string }>((resolve) => {
        // Opened without a version, so the database is taken as the app made it. The app must have
        // stored its entry by then, which is why callers wait for Home first.
        const request = indexedDB.open('orvanta');
        request.onsuccess = () => {
          const store = request.result.transaction('entries').objectStore('entries');
          const entry = store.get('orvanta-store');
          entry.onsuccess = () => {
            // An open connection could hold up a later upgrade or deletion of the database by the
            // app.
            request.result.close();
            // The entry is JSON text, with the signed-in person under state.user.
            resolve(JSON.parse(entry.result).state.user);
          };
        };
      }),
  );

test('a person registers, comes back with the key, and replaces it when it is lost', async () => {
  const phone = await openNewPhone();
  const secrets: string[] = [];
  const said: string[] = [];
  phone.on('console', (message) => said.push(message.text()));
  phone.on('request', (request) => {
    if (isReport.test(request.url())) said.push(request.postData() ?? '');
  });

  await see(phone, 'Get Started →');
  await picture(phone, 'landing');
  await press(phone, 'Get Started →');
  // Pressed with the field still empty, to see that the page asks for a number.
  await press(phone, 'Continue');
  await see(phone, 'Enter your phone number');
  // Written the local way, with spaces and a leading zero. It must come out as +2348035550101,
  // because the call is later reported for that number.
  await phone.getByLabel('PHONE NUMBER').fill('0803 555 0101');
  await phone.context().setOffline(true);
  await press(phone, 'Continue');
  await see(phone, 'No internet connection. Check your connection and try again.');
  await picture(phone, 'offline');
  await phone.context().setOffline(false);

  await press(phone, 'Continue');
  await see(phone, numberToCall);
  // No call has been made yet, so the check has to say so and leave the verification open.
  await press(phone, 'Check verification');
  await see(phone, 'Call not confirmed yet.');
  await picture(phone, 'call');
  // The pending verification must survive a reload without the number being typed again.
  await phone.reload();
  await see(phone, numberToCall);
  await outside('telephone/call');
  // Nothing is pressed after the call. The page has to notice it and fill in the code by itself.
  await see(phone, 'RECEIVED OTP');
  await picture(phone, 'code');
  const code = await codeField(phone).inputValue();
  secrets.push(code);
  // Picks a code that is surely wrong: 000000, or 000001 if the real code happens to be 000000.
  await codeField(phone).fill(code === '000000' ? '000001' : '000000');
  await press(phone, 'Verify account');
  await see(phone, 'This code is not correct. Check it and try again.');
  await codeField(phone).fill(code);
  await press(phone, 'Verify account');

  await see(phone, 'New Registration');
  await picture(phone, 'journey');
  await press(phone, 'Continue');
  await phone.getByLabel('First name').fill('Ada');
  await phone.getByLabel('Last name').fill('Obi');
  await picture(phone, 'profile');
  await press(phone, '✓ Complete setup');
  // This key is soon replaced, but it must not turn up in logs or reports either.
  secrets.push(await readKey(phone));
  // The app is still taking the step before out of the browser's history, which would end a reload.
  await phone.waitForFunction(() => !history.state?.isSpare);
  await phone.reload();
  // The phone no longer knows the key, but can still get another one.
  await press(phone, 'Continue');
  // The names are not filled in again. That 'Ada Obi' appears later shows that they outlived the
  // reload.
  await press(phone, '✓ Complete setup');
  const key = await readKey(phone);
  secrets.push(key);
  await picture(phone, 'key');
  await press(phone, 'Continue');
  await isHome(phone);
  secrets.push((await userOf(phone)).apiSessionToken);
  await phone.reload();
  await openSection(phone, 'Profile');
  await see(phone, 'Ada Obi');
  await picture(phone, 'settings');
  await signOut(phone);

  await proveNumber(phone);
  await see(phone, 'Welcome Back');
  await press(phone, 'Continue');
  const keyField = phone.getByLabel('MASTER ACCESS KEY');
  // Changes only the first digit, so the form stays right and the key is wrong: 1234-… becomes
  // 2234-…, and 5678-… becomes 1678-….
  await keyField.fill(key.startsWith('1') ? key.replace('1', '2') : key.replace(/^./, '1'));
  await press(phone, 'Verify MAK');
  await see(phone, 'This MAK is not correct. Check it and try again.');
  await picture(phone, 'key-entry');
  await keyField.fill(key);
  await press(phone, 'Verify MAK');
  await isHome(phone);
  await openSection(phone, 'Profile');
  await signOut(phone);

  await proveNumber(phone);
  await press(phone, 'Continue');
  // This phone has held the account before, so the replacement comes at once, unlike on the new
  // phone below.
  await press(phone, 'Forgot or lost your MAK?');
  await see(phone, 'Your replacement MAK');
  await picture(phone, 'replacement');
  secrets.push(await readKey(phone));
  await press(phone, 'I have saved my new MAK');
  await isHome(phone);
  const { apiSessionToken, ovUserId } = await userOf(phone);
  secrets.push(apiSessionToken);

  // On a phone that the server doesn't know, the office decides, and the page goes on by itself.
  const newPhone = await openNewPhone(360);
  await proveNumber(newPhone);
  await press(newPhone, 'Continue');
  await press(newPhone, 'Forgot or lost your MAK?');
  await see(newPhone, /^Your request is with the Orvanta office/);
  await picture(newPhone, 'review-360');
  // The person's id was read on the former phone. Nothing is pressed on the new one until the
  // replacement shows.
  await runDevActionAt(app.address, 'keys/approve', ovUserId);
  await see(newPhone, 'Your replacement MAK');
  await press(newPhone, 'I have saved my new MAK');
  await isHome(newPhone);

  // The former phone asks before it takes the account back.
  await phone.reload();
  await phone.getByRole('tab', { name: 'Settings' }).tap();
  await phone.getByText('Your account is open on another phone').tap();
  await see(phone, /^It can be online on one phone only/);
  await picture(phone, 'elsewhere');
  await press(phone, 'Not now');

  // Pushes are searched as well, since their text leaves the app too.
  said.push(await (await fetch(`${app.address}/dev/pushes`)).text());
  for (const secret of secrets) {
    // Proves that each secret was really read, with six characters or more. As it holds only hex
    // digits and hyphens, it can go into a pattern without escaping.
    assert.match(secret, /^[\da-f-]{6,}$/);
    // Makes each hyphen optional, so 1234-5678 is also found as 12345678. The word boundaries keep
    // a six-digit code from matching inside a longer number.
    const withoutHyphens = secret.replaceAll('-', '-?');
    assert.doesNotMatch(said.join('\n'), new RegExp(`\\b${withoutHyphens}\\b`));
  }
});

test('a session that ran out opens again with the phone number alone', async () => {
  const phone = await openNewPhone(360);
  await picture(phone, 'landing-360');
  await press(phone, 'Get Started →');
  await press(phone, 'Country: Nigeria, +234');
  await picture(phone, 'countries-360');
  await phone.getByLabel('Search...').fill('uk');
  await phone.getByText('UK', { exact: true }).tap();
  await see(phone, 'UK selected');
  // A number typed with its country code overrides the UK chosen before. The zero after +234 has
  // to be dropped, which gives +2348035550202.
  await phone.getByLabel('PHONE NUMBER').fill('+234 0803 555 0202');
  await see(phone, 'Nigeria selected');
  await press(phone, 'Continue');
  await press(phone, 'Verify with RCS');
  await press(phone, 'Verify with SMS');
  await see(phone, 'Send this code to the Orvanta verification number by SMS.');
  await picture(phone, 'sms-360');
  await outside('telephone/text', otherNumber);
  await see(phone, 'RECEIVED OTP');
  // Expires after the code has arrived, so the refusal below is due to time and not to a wrong
  // code.
  await outside('telephone/expire', otherNumber);
  await press(phone, 'Verify account');
  await see(phone, 'This verification has expired.');

  // Starts a second verification with the number still in its field, this time confirmed by a
  // call.
  await press(phone, 'Continue');
  await see(phone, numberToCall);
  await outside('telephone/call', otherNumber);
  await press(phone, 'Verify account');
  await see(phone, 'New Registration');
  await press(phone, 'Continue');
  await phone.getByLabel('First name').fill('Bayo');
  await phone.getByLabel('Last name').fill('Ade');
  await press(phone, '✓ Complete setup');
  await phone.getByText('YOUR MAK', { exact: true }).tap();
  await see(phone, 'MAK copied. Paste it where needed.');
  await picture(phone, 'key-360');
  await press(phone, 'Continue');
  await isHome(phone);

  const accounts = (await (await fetch(`${app.address}/dev/accounts`)).json()) as {
    key: string;
    title: string;
  }[];
  // Bayo registered through the pages, so the test has no id for him and finds the account by its
  // name.
  const bayo = accounts.find(({ title }) => title === 'Bayo Ade');
  await runDevActionAt(app.address, 'accounts/expire', bayo?.key ?? '');
  await phone.reload();
  // The expired session must not lock the person out: the profile still opens and offers to
  // restore access.
  await openSection(phone, 'Profile');
  await see(phone, 'Restore online access');
  await picture(phone, 'settings-360');
  await phone.getByText('Restore online access').tap();
  await phone.getByLabel('PHONE NUMBER').fill(otherNumber);
  await press(phone, 'Continue');
  await see(phone, numberToCall);
  await outside('telephone/call', otherNumber);
  await press(phone, 'Verify account');
  // Home follows directly after the number. The key is not asked for, as it is after a sign-out in
  // the test above.
  await isHome(phone);
});

test('an account that is older than the keys gets one on the phone where it is used', async () => {
  const chidi = await createPerson(app.address, 'Chidi Eze');
  // Has to happen before the phone opens, because the app shows the new key as it starts.
  await runDevActionAt(app.address, 'keys/age', chidi.id);
  const phone = await openPhone(app, { person: chidi });
  await see(phone, 'Your Orvanta MAK');
  await picture(phone, 'upgrade');
  await press(phone, 'Continue');
  await isHome(phone);
  await phone.reload();
  // Reaching the profile after a reload shows that the key page doesn't come back.
  await openSection(phone, 'Profile');
  await see(phone, 'Chidi Eze');
});
