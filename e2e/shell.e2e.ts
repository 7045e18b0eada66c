/*
 * Drives the app in a browser through its outer frame: the agreement, the tabs, registration,
 * revoked access, and starts that fail. The tests share one running app, but each opens its own
 * phone. Several of them first break something, by aborted routes, offline mode or altered
 * storage, and then lift the break on the same phone to see the app recover. register takes a page
 * from the phone number field through the whole registration, and needs a number without an
 * account, because it waits for 'New Registration'.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { openChat, openPhoneWithContacts, write } from './chats';
import {
  createPerson,
  openPhone,
  openSection,
  picturesOf,
  press,
  remember,
  runDevActionAt,
  see,
  untilRemembered,
} from './phone';

const app = startApp();
const picture = picturesOf('shell');

test('a new phone asks for the agreement, and then for a way in', async () => {
  const phone = await openPhone(app);
  await phone.getByText('END USER LICENCE AGREEMENT').waitFor();
  await picture(phone, 'agreement');
  await phone.getByText('Acceptance', { exact: true }).scrollIntoViewIfNeeded();
  await phone.getByRole('button', { name: 'Accept & Continue' }).tap();
  await see(phone, 'Get Started →');
  await picture(phone, 'sign-in');
});

test('a signed-in person has four tabs, also offline, and comes back to the last one', async () => {
  const ann = await createPerson(app.address, 'Ann Obi');
  const phone = await openPhone(app, { person: ann });
  // Services is tapped again at the end, after Dashboard, so the route expected below can only
  // come from the last tap and not from the first visit.
  for (const tab of ['Chat', 'Services', 'Settings', 'Dashboard', 'Services']) {
    await phone.getByRole('tab', { name: tab }).tap();
  }
  await picture(phone, 'tabs');
  await phone.waitForURL('**/services');
  // Waits for storage before the page loads below. A load that began earlier could still start
  // from the route of a previous tab.
  await untilRemembered(phone, 'orvanta:lastRoute', '/(tabs)/services');
  // Routes that need a verified session are refused without one, like routes that don't exist.
  await phone.route('**/orvanta_session_user_id', (route) => route.abort());
  // The bare address, a page that needs a session and an address without a page must all end on
  // the remembered tab.
  for (const start of ['/', '/tban', '/nowhere']) {
    await phone.goto(app.address + start);
    await phone.waitForURL('**/services');
  }
  // Lifted here because the last visit to /tban needs the session to be verified.
  await phone.unroute('**/orvanta_session_user_id');

  // There is no page load while offline, so Dashboard has to open from what the page already has.
  await phone.context().setOffline(true);
  await phone.getByRole('tab', { name: 'Dashboard' }).tap();
  await picture(phone, 'offline');
  await phone.context().setOffline(false);

  // With one they open, as soon as it is verified.
  await phone.goto(`${app.address}/tban`);
  await phone.getByText('Staff code', { exact: true }).waitFor();
});

test('a link that waits for a valid session opens above Home', async () => {
  const phone = await openPhone(app, { person: await createPerson(app.address, 'Uju Eke') });
  await phone.goto(`${app.address}/tban`);
  await phone.getByText('Staff code', { exact: true }).waitFor();
  // No tab was tapped in this test, and still going back has to reach Dashboard instead of leaving
  // the app.
  await phone.goBack();
  await phone.getByRole('tab', { name: 'Dashboard', selected: true }).waitFor();
});

test('a phone that is revoked while in use is asked to restore access', async () => {
  const bob = await createPerson(app.address, 'Bob Ade');
  const phone = await openPhone(app, { person: bob });
  await phone.getByRole('tab', { name: 'Chat' }).tap();
  await phone.waitForURL('**/comms');
  // Phones register for pushes once their session was found valid.
  await Promise.all([phone.waitForResponse('**/push/device/fcm-token'), phone.reload()]);
  await runDevActionAt(app.address, 'accounts/revoke', bob.id);
  // As when coming back from another app. A check that is already running may find no fault.
  await phone.evaluate(() => {
    // The timer belongs to the document and goes on firing while access is restored, at the latest
    // until the reload below.
    setInterval(() => document.dispatchEvent(new Event('visibilitychange')), 300);
  });
  await phone.getByText('Restore access to your account.').waitFor();
  await picture(phone, 'restore-access');

  await runDevActionAt(app.address, 'accounts/allow', bob.id);
  await press(phone, 'Try again');
  await phone.waitForURL('**/comms');
  // Revoked a second time to try the other way out, which leads to the sign-in instead of back to
  // the tab.
  await runDevActionAt(app.address, 'accounts/revoke', bob.id);
  await phone.reload();
  await press(phone, 'Verify existing account');
  await phone.waitForURL('**/auth');
});

test('the next person on a phone finds nothing of the one before', async () => {
  const [ada, kemi] = [
    await createPerson(app.address, 'Ada Eze'),
    await createPerson(app.address, 'Kemi Bello'),
  ];
  await runDevActionAt(app.address, 'people/connect', ada.id, kemi.id);
  const phone = await openPhoneWithContacts(app, ada, [kemi]);
  await openChat(phone, 'Kemi Bello');
  await write(phone, 'Between us');
  await phone.goBack();
  await openSection(phone, 'Profile');
  await press(phone, 'SIGN OUT');
  await press(phone, 'Sign Out');
  await press(phone, 'Get Started →');

  // Listening starts after the sign-out, so requests of Ada's own session don't count as traces.
  const asked: string[] = [];
  phone.on('request', (request) => {
    // Headers are kept too, as a token can travel there without showing in the address or body. A
    // request without a body has null as its post data, which becomes an empty text.
    asked.push(request.url(), request.postData() ?? '', ...Object.values(request.headers()));
  });
  phone.on('websocket', (socket) => {
    // The new connection may still leave the previous channels.
    socket.on('framesent', ({ payload }) => {
      if (!payload.includes('phx_leave')) asked.push(String(payload));
    });
  });
  await register(phone, '+2348035550303');
  await phone.getByRole('tab', { name: 'Dashboard' }).waitFor();
  for (const tab of ['Chat', 'Services', 'Settings', 'Dashboard']) {
    await phone.getByRole('tab', { name: tab }).tap();
    // No event marks that a trace is absent, so each tab gets a moment to send its requests.
    await phone.waitForTimeout(300);
  }
  // The page is read once, with Dashboard open. What the other tabs held shows only through what
  // they asked for.
  const left = (await phone.content()) + asked.join('\n');
  // Kemi's id and name and the message are looked for as well, because contacts and chats could
  // outlive the sign-out just as Ada's own details could.
  for (const trace of [ada.id, ada.token, kemi.id, 'Ada Eze', 'Kemi Bello', 'Between us']) {
    assert.ok(!left.includes(trace), `"${trace}" is still there.`);
  }
});

/** From the phone number to the last page of the registration. */
async function register(phone: Page, number: string): Promise<void> {
  await phone.getByLabel('PHONE NUMBER').fill(number);
  await press(phone, 'Continue');
  await phone.getByText(/\+234 201 555 01\d\d/).waitFor();
  // The call is reported only after the number to call is shown, when the verification is under
  // way.
  await runDevActionAt(app.address, 'telephone/call', number);
  await press(phone, 'Verify account');
  await phone.getByText('New Registration').waitFor();
  await press(phone, 'Continue');
  await phone.getByLabel('First name').fill('Zara');
  await phone.getByLabel('Last name').fill('Musa');
  await press(phone, '✓ Complete setup');
  await phone.getByText('YOUR MAK', { exact: true }).waitFor();
  await press(phone, 'Continue');
}

test('a newcomer signs in before the whole app is there, and then finds the page of their link', async () => {
  const phone = await openPhone(app);
  await remember(phone, app.address, { 'orvanta:eula:accepted:v1.0': 'accepted' });
  const wholeApp = '**/wholeApp-*.js';
  // With these scripts blocked, the registration has to manage with what loads before them. Only
  // the step into the app itself fails.
  await phone.route(wholeApp, (route) => route.abort());
  await phone.goto(`${app.address}/services`);
  await press(phone, 'Get Started →');
  await register(phone, '+2348035550404');
  await phone.getByText('Unable to open Orvanta. Try again.').waitFor();
  // The block has to go before the retry, which then must still know that the link led to
  // Services.
  await phone.unroute(wholeApp);
  await press(phone, 'Try again');
  await phone.getByRole('tab', { name: 'Services', selected: true }).waitFor();
});

test('a page whose scripts the server has replaced opens the new version', async () => {
  const phone = await openPhone(app, { person: await createPerson(app.address, 'Ife Ojo') });
  // Counts loads of the document, not of scripts or data.
  let opened = 0;
  await phone.route('**/services', async (route) => {
    // Other requests to the same address pass uncounted, or they would use up the first turn.
    if (!route.request().isNavigationRequest()) return route.continue();
    opened += 1;
    if (opened > 1) return route.continue();
    const response = await route.fetch();
    // In the replacement, $& stands for the matched closing tag, so the extra script lands just
    // before it and the tag stays.
    const body = (await response.text()).replace('</body>', '<script src="/old.js"></script>$&');
    return route.fulfill({ response, body });
  });
  // While opened is 1 the scripts fail, and from 2 on they load. A retry that only asked for the
  // scripts again would keep failing, so the test passes only if 'Try again' loads the document
  // anew.
  await phone.route('**/wholeApp-*.js', (route) => (opened > 1 ? route.continue() : route.abort()));
  await phone.goto(`${app.address}/services`);
  await phone.getByText('Unable to open Orvanta. Try again.').waitFor();
  await press(phone, 'Try again');
  await phone.getByRole('tab', { name: 'Services', selected: true }).waitFor();
});

test('what the phone cannot read is left as it is, and can be tried again', async () => {
  const phone = await openPhone(app);
  const accepted = { 'orvanta:eula:accepted:v1.0': 'accepted' };
  // The agreement is stored as accepted, so that the unreadable store is what stops the start.
  await remember(phone, app.address, { ...accepted, 'orvanta-store': '{"version":9}' });
  await phone.goto(app.address);
  await phone.getByText('Unable to open Orvanta. Try again.').waitFor();
  await picture(phone, 'try-again');

  // A second page of the same context shares its storage. The entry can be repaired there while
  // the first page keeps showing its message.
  const repaired = await phone.context().newPage();
  await remember(repaired, app.address, { 'orvanta-store': '{"state":{}}' });
  await press(phone, 'Try again');
  await see(phone, 'Get Started →');
});
