/*
 * Drives phones in a browser against a local server: one phone makes a backup, and after a restore
 * the earlier words, groups or contacts are looked for. The routes covered are an exported file,
 * an e-mailed file, two clouds and the backup kept on the phone itself. The tests share one server
 * and one browser through `app`, so each creates its own people. Order matters within a test: the
 * words must have reached the phone before it exports them, and a restore has to finish before the
 * chat is opened.
 */
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createContacts, foundGroup, openChat, openPhoneWithContacts, write } from './chats';
import { createPerson, openPhone, openSection, picturesOf, press } from './phone';

/**
 * `startApp` returns an empty object that its `before` hook fills, so `app.address` can be read
 * inside the tests and their helpers but not while this module loads.
 */
const app = startApp();
const picture = picturesOf('backup');
/**
 * Playwright refuses to wait for a locator that matches several elements, so `last()` picks one
 * when the text occurs more than once. A string matches any part of a text and ignores case; use a
 * regular expression where the start or the case matters.
 */
const see = (phone: Page, text: string | RegExp) => phone.getByText(text).last().waitFor();

/**
 * A string is the path of a file on disk. An object becomes a file in memory, which lets a test
 * hand over content that no export would produce.
 */
async function importFile(phone: Page, file: string | { name: string; text: string }) {
  // The wait starts before the press and is awaited after it. Started later, it could miss the
  // event and run into its timeout.
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, /^Import My Data/);
  const chosen =
    typeof file === 'string'
      ? file
      : { name: file.name, mimeType: 'application/json', buffer: Buffer.from(file.text) };
  await (await choosing).setFiles(chosen);
}

test('the words of a lost phone come back from an exported file', async () => {
  const [amara, halima] = await createContacts(app.address, 'Amara Nwosu', 'Halima Sani');
  const lost = await openPhoneWithContacts(app, amara, [halima]);
  const halimas = await openPhoneWithContacts(app, halima, [amara]);
  await openChat(lost, 'Halima Sani');
  await openChat(halimas, 'Amara Nwosu');
  await write(lost, 'The gate code is on the blue paper');
  await see(halimas, 'The gate code is on the blue paper');
  await write(halimas, 'I have hidden the paper');
  // The reply has to be on this phone before the export, or the file could lack the half of the
  // conversation that the other person wrote.
  await see(lost, 'I have hidden the paper');
  await press(lost, 'Back');

  await openSection(lost, 'Backup & Data');
  await see(lost, 'Never');
  await picture(lost, 'centre');
  // `waitForEvent` comes first in the array, so it is listening by the time the press starts the
  // download.
  const [file] = await Promise.all([lost.waitForEvent('download'), press(lost, /^Export My Data/)]);
  await see(lost, /was saved to the destination you selected/);
  await picture(lost, 'exported');
  await press(lost, 'OK');
  // The browser keeps the download in a temporary file and deletes it when the context that made
  // it closes, so the lost phone stays open until the import has read the path.
  const path = await file.path();

  // This is the same person as on the lost phone, so the server could still deliver the messages.
  // That is why the requests for them are aborted before the chat is opened.
  const found = await openPhone(app, { person: amara, width: 360 });
  // The words must come from the file.
  await found.context().route('**/rest/v1/ov_messages*', (route) => route.abort());
  await openSection(found, 'Backup & Data');
  // The JSON breaks off inside a string, so it can't be parsed. After the refusal the same page
  // must still accept the good file.
  await importFile(found, { name: 'half.json', text: '{"backupId": "BKP-' });
  await see(found, 'Invalid Orvanta import package');
  await press(found, 'OK');
  await importFile(found, path);
  await see(found, 'Import Preview');
  // The `m` flag lets `^` match at the start of a line within a longer text, as the owner needn't
  // be on the first line of the preview.
  await see(found, /^Owner: Amara Nwosu, /m);
  await picture(found, 'preview-360');
  await press(found, 'Restore');
  await see(found, 'Restore Complete');
  await press(found, 'OK');
  await found.getByRole('tab', { name: /^Chat/ }).tap();
  await press(found, /Halima Sani/);
  await see(found, 'The gate code is on the blue paper');
  await see(found, 'I have hidden the paper');
  await picture(found, 'restored-360');
});

test('a new account can read the groups of the earlier one, and ask its contacts again', async () => {
  const people = await createContacts(app.address, 'Ada Obi', 'Zainab Musa', 'Emeka Udo');
  const [earlier, ...others] = people;
  const lost = await openPhoneWithContacts(app, earlier, others);
  for (const other of others) await openPhoneWithContacts(app, other, [earlier]);
  await foundGroup(app, 'Saturday Choir', ...people);
  await lost.getByRole('tab', { name: /^Chat/ }).tap();
  await press(lost, /Saturday Choir/);
  await write(lost, 'We sing at the old hall');
  await see(lost, 'We sing at the old hall');
  await press(lost, 'Back');
  await openSection(lost, 'Backup & Data');
  const [file] = await Promise.all([lost.waitForEvent('download'), press(lost, /^Export My Data/)]);

  // The name is the same, but this creates another person, so the group and the contacts have to
  // come from the file.
  const person = await createPerson(app.address, 'Ada Obi');
  const found = await openPhone(app, { person, width: 360 });
  await openSection(found, 'Backup & Data');
  await importFile(found, await file.path());
  await press(found, 'Restore');
  await see(found, 'Restore Complete');
  await press(found, 'OK');
  await found.getByRole('tab', { name: /^Chat/ }).tap();
  // `[^]*` also runs across line breaks, which `.` would not. One button must hold both the
  // group's name and its last message.
  await press(found, /^Saturday Choir[^]*We sing at the old hall/);
  await see(found, /^This conversation comes from a backup/);
  await found.getByRole('button', { name: 'Back' }).waitFor();
  await see(found, 'We sing at the old hall');
  await picture(found, 'restored-group-360');
  await press(found, 'Back');

  await found.getByRole('tab', { name: 'Dashboard' }).tap();
  await press(found, 'Manage Contacts');
  // The backup holds two contacts, so this text can occur twice; `first()` keeps the wait from
  // failing on that.
  await found.getByText('Not connected').first().waitFor();
  await press(found, /Zainab Musa/);
  await picture(found, 'restored-contact-360');
  await press(found, 'Contact request');
  await press(found, 'SEND CONTACT REQUEST');
  await see(found, 'Contact Request Sent');
});

/** Presses the button, and signs in on the page that it opens. */
async function signIn(phone: Page, button: string | RegExp, email: string) {
  // The sign-in page is a separate window. This returns right after the click on it, so callers
  // wait on the phone for the result.
  const [page] = await Promise.all([phone.waitForEvent('popup'), press(phone, button)]);
  await page.getByLabel('E-mail').fill(email);
  await page.getByRole('button', { name: 'Allow' }).click();
}

/**
 * Expects the dialog of the new connection to be open, closes it with the first OK, and closes its
 * own delivery message with the last. The phone is then ready for the next press.
 */
async function backUpToCloud(phone: Page) {
  await press(phone, 'OK');
  await press(phone, /^Back Up to Cloud Now/);
  await see(phone, /^Backup PRO-.* was delivered to/);
  await press(phone, 'OK');
}

/** The newest file that a list of the development page has. */
async function readFileAt(list: 'mail' | 'clouds') {
  const rows = await (await fetch(`${app.address}/dev/${list}`)).json();
  // Takes the first row with a file, so mails without one, such as a mere code, are passed over.
  // This gives the newest file as long as the list puts newer rows first. If no row has a file,
  // the key and the name are empty.
  const { key, file } = (rows as { key: string; file?: string }[]).find((row) => row.file) ?? {};
  const address = `${app.address}/dev/${list}/file?key=${encodeURIComponent(key ?? '')}`;
  return { name: file ?? '', text: await (await fetch(address)).text() };
}

test('the words of a lost phone come back from each cloud, and from an e-mail', async () => {
  const [chidi, ngozi] = await createContacts(app.address, 'Chidi Okoro', 'Ngozi Bello');
  const lost = await openPhoneWithContacts(app, chidi, [ngozi]);
  await openChat(lost, 'Ngozi Bello');
  await write(lost, 'The spare key is with the tailor');
  await see(lost, 'The spare key is with the tailor');
  await press(lost, 'Back');
  await openSection(lost, 'Backup & Data');

  await press(lost, /^Cloud Backup Account/);
  await press(lost, 'Email');
  await lost.getByLabel('Email address').fill('Chidi@example.com');
  await press(lost, 'Send Verification Code');
  await see(lost, 'Code sent to chidi@example.com');
  await picture(lost, 'email-code');
  const [mail] = (await (await fetch(`${app.address}/dev/mail`)).json()) as { details: string }[];
  // Picks six digits between two spaces: “code 123456 is” would give “123456”. The mail is read
  // after the phone reports it as sent, so that it is already in the list.
  await lost.getByLabel('Verification code').fill(/ (\d{6}) /.exec(mail?.details ?? '')?.[1] ?? '');
  await press(lost, 'Verify Backup Account');
  await see(lost, 'Backup Account Connected');
  await backUpToCloud(lost);
  await press(lost, /^Cloud Backup Account/);
  await signIn(lost, 'Microsoft / OneDrive', 'chidi@example.com');
  await see(lost, 'Microsoft OneDrive Connected');
  await backUpToCloud(lost);
  // Read before the Google backup, which would otherwise become the newest cloud file. The first
  // file comes from the e-mail, the second from OneDrive.
  const files = [await readFileAt('mail'), await readFileAt('clouds')];
  await press(lost, /^Cloud Backup Account/);
  await signIn(lost, 'Google', 'chidi@example.com');
  await see(lost, 'Google Drive Connected');
  await backUpToCloud(lost);
  await lost.getByRole('switch', { name: 'Auto Backup' }).tap();
  // The switch must be on before the page reloads, as the reload is what should set off the
  // automatic backup.
  await lost.getByRole('switch', { name: 'Auto Backup', checked: true }).waitFor();
  // Listens before the reload, since the upload may begin while the page is still loading.
  const automaticBackup = lost.waitForResponse(/uploads/, { timeout: 60_000 });
  await lost.reload();
  await automaticBackup;
  await lost.close();

  // Each call opens its own phone for the same person. `restore` must end with one dialog open,
  // which the OK after it closes.
  async function findWords(restore: (found: Page) => Promise<void>) {
    const found = await openPhone(app, { person: chidi, width: 360 });
    // The words must come from the backup.
    await found.context().route('**/rest/v1/ov_messages*', (route) => route.abort());
    await openSection(found, 'Backup & Data');
    await restore(found);
    await press(found, 'OK');
    await found.getByRole('tab', { name: /^Chat/ }).tap();
    await press(found, /Ngozi Bello/);
    await see(found, 'The spare key is with the tailor');
    await found.close();
  }
  const fromGoogle = findWords(async (found) => {
    await press(found, /^Restore from Google Drive/);
    await signIn(found, 'Merge', 'chidi@example.com');
    await see(found, /restored by merge/);
    await picture(found, 'cloud-restored-360');
  });
  const fromFiles = files.map((file) =>
    findWords(async (found) => {
      await importFile(found, file);
      await press(found, 'Restore');
      await see(found, 'Restore Complete');
    }),
  );
  // Three restores run side by side: one from Google and one for each of the two files.
  await Promise.all([fromGoogle, ...fromFiles]);
});

test('the phone goes back to its latest backup, once the person has read what that costs', async () => {
  const bola = await createPerson(app.address, 'Bola Ade');
  const phone = await openPhone(app, { person: bola });
  await openSection(phone, 'Backup & Data');
  await press(phone, /^Restore Latest Backup/);
  await see(phone, 'No local Orvanta backup was found on this device.');
  await press(phone, 'OK');
  await press(phone, /^Backup Now/);
  await see(phone, /^Backup created/);
  await press(phone, 'OK');
  await press(phone, /^Restore Latest Backup/);
  // The first “Replace” chooses the way to restore and brings up the warning; the second, below,
  // confirms it.
  await press(phone, 'Replace');
  await see(phone, 'Replace What Is on This Phone?');
  await picture(phone, 'replace');
  await press(phone, 'Replace');
  await see(phone, /^Eligible modules restored by replace/);
  await press(phone, 'OK');
  // The four categories are tapped in turn. The message is expected when the last tap would leave
  // none selected.
  for (const category of ['Contacts', 'App Preferences', 'Recent Calls', 'Local Messages']) {
    await phone.getByRole('switch', { name: category }).tap();
  }
  await see(phone, 'At least one backup category must remain selected.');
});
