/*
 * Runs cloud backups against a test server, with several phones for one person. Contacts, messages
 * and sign-ins belong to a phone, while the backup account and the files in the cloud are there
 * for the next phone too. The tests follow a backup from the old phone to a new one, an email
 * address from its code to an imported file, and automatic backups through their reasons not to
 * run.
 */
import { createPhone } from '@/backend/testing/phone';
import { type Person, serverAddress, signUpPerson } from '@/backend/testing/server';

/**
 * The modules are required when a phone is created, so each phone can have its own copies; imports
 * at the top would give all phones the same state. byteUpload stays a module object and isn't
 * spread like the others, because a spy has to replace the function where the uploading code looks
 * it up.
 */
const loadPhone = () => ({
  ...(require('./backupAccount') as typeof import('./backupAccount')),
  ...(require('./cloudBackups') as typeof import('./cloudBackups')),
  ...(require('./connectCloud') as typeof import('./connectCloud')),
  ...(require('./automaticBackup') as typeof import('./automaticBackup')),
  ...(require('../backupPreferences') as typeof import('../backupPreferences')),
  ...(require('../localBackups') as typeof import('../localBackups')),
  ...(require('@/areas/people/contacts/localContacts') as typeof import('@/areas/people/contacts/localContacts')),
  ...(require('@/areas/messages/localMessages') as typeof import('@/areas/messages/localMessages')),
  ...(require('@/platform/links/signInPage') as typeof import('@/platform/links/signInPage.memory')),
  byteUpload:
    require('@/platform/network/byteUpload') as typeof import('@/platform/network/byteUpload'),
});

async function openPhone(person: Person, email: string) {
  const phone = await createPhone(person, loadPhone);
  // The account that the simulated sign-in page answers with. Tests change it later to sign in as
  // somebody else.
  phone.signInAs.email = email;
  return {
    ...phone,
    // Sorted, so the tests don't depend on the order in storage.
    names: async () => (await phone.loadLocalContacts(person.id)).map(({ name }) => name).sort(),
  };
}

const ben = { ovUserId: 'ben', name: 'Ben', phone: '+2348030000002' };
const cleo = { ovUserId: 'cleo', name: 'Cleo', phone: '+2348030000003' };

/** Too long for one piece of an upload. */
const story = 'Ṣé o rántí? 🙂 '.repeat(50_000);

/**
 * as const keeps the method names as literal types, so old[connect] has a type.
 */
const clouds = [
  ['connectGoogleDriveBackup', 'Google Drive'],
  ['connectMicrosoftOneDriveBackup', 'OneDrive'],
] as const;

test.each(clouds)('%s: a new phone gets the backup of the old one', async (connect, name) => {
  const ann = await signUpPerson('Ann');
  const old = await openPhone(ann, 'Ann@example.com');
  // The address was given with a capital letter and comes back in lower case.
  expect(await old[connect](ann.id)).toMatchObject({ email: 'ann@example.com' });
  await expect(old.restoreProCloudBackupLatest(ann.id)).rejects.toThrow('no Orvanta backup');
  await old.saveLocalContacts(ann.id, [ben]);
  await old.saveLocalMessages(ann.id, 'ann_ben', [{ id: 'story', text: story, createdAt: 1000 }]);
  const { destination } = await old.sendProCloudBackupNow(ann.id);
  expect(destination).toMatch(name);

  // This one breaks off, and leaves the first one in place.
  await old.saveLocalContacts(ann.id, [cleo]);
  // Only the first piece fails. By now the phone has Cleo instead of Ben, so finding Ben after the
  // restore below shows that the first backup survived.
  const upload = jest
    .spyOn(old.byteUpload, 'sendBytes')
    .mockRejectedValueOnce(new Error('The connection broke.'));
  await expect(old.sendProCloudBackupNow(ann.id)).rejects.toThrow('The connection broke.');
  upload.mockRestore();

  const found = await openPhone(ann, 'other@example.com');
  // This phone never connected an account. The server knows which one belongs to Ann, so the error
  // can name the address to use.
  await expect(found.restoreProCloudBackupLatest(ann.id)).rejects.toThrow('ann@example.com');
  found.signInAs.email = 'ann@example.com';
  // Being allowed to ask is not being allowed to overwrite: this phone hasn't seen the backup that
  // the old one made.
  await expect(found.sendProCloudBackupNow(ann.id, { mayAsk: true })).rejects.toThrow(
    found.OtherPhonesBackup,
  );
  await found.restoreProCloudBackupLatest(ann.id);
  expect(await found.names()).toEqual(['Ben']);
  const [message] = await found.loadLocalMessages(ann.id, 'ann_ben');
  // Compared outside of expect, so a failure doesn't print the whole story.
  expect(message?.text === story).toBe(true);
  // After the restore nothing in the cloud is unknown to this phone, and the same call now
  // succeeds without replacesOthers.
  await found.sendProCloudBackupNow(ann.id);

  const bola = await signUpPerson('Bola');
  const bolas = await openPhone(bola, 'ann@example.com');
  await bolas[connect](bola.id);
  // Bola uses the same cloud account as Ann, but the backup names its Orvanta owner. Even
  // replacing is refused.
  await expect(bolas.restoreProCloudBackupLatest(bola.id, 'replace')).rejects.toThrow(
    `${name} backup belongs to a different Orvanta account`,
  );
});

test('an e-mail address is connected by its code, and gets backups that can be imported', async () => {
  const ann = await signUpPerson('Ann');
  const phone = await openPhone(ann, '');
  const email = `${ann.id}@example.com`;
  // The address contains the person's id, so mails of other tests are left out. The newest mail
  // comes first, which is why [0] is the code at first and the backup later.
  const mails = async () => {
    const rows = await (await fetch(`${serverAddress()}/dev/mail`)).json();
    return (rows as { key: string; title: string; details: string }[]).filter(({ title }) =>
      title.endsWith(email),
    );
  };
  const isReady = async () => (await phone.getProCloudBackupReadiness(ann.id)).ready;

  await phone.saveBackupAccountIdentity({ provider: 'email', email });
  const { challengeId } = await phone.requestBackupEmailVerification();
  const [, code = ''] = / · (\d{6}) /.exec((await mails())[0]?.details ?? '') ?? [];
  // Picks a code that is surely wrong, even if the real one happens to be 000000.
  const wrong = code === '000000' ? '000001' : '000000';
  await expect(phone.verifyBackupEmailVerification(challengeId, wrong)).rejects.toThrow(
    'not correct',
  );
  expect(await isReady()).toBe(false);
  await phone.verifyBackupEmailVerification(challengeId, code);
  // Once more, as after an answer that got lost.
  await phone.verifyBackupEmailVerification(challengeId, code);
  expect(await isReady()).toBe(true);

  await phone.saveLocalContacts(ann.id, [ben]);
  expect(await phone.sendProCloudBackupNow(ann.id)).toMatchObject({ destination: email });
  const file = `${serverAddress()}/dev/mail/file?key=${(await mails())[0]?.key}`;
  const found = await openPhone(ann, '');
  // The mailed file goes through the ordinary import, so this phone needs no connection to the
  // email account.
  await found.restoreImportPackage(ann.id, await (await fetch(file)).text());
  expect(await found.names()).toEqual(['Ben']);
});

test('automatic backups run once in their time, and never ask anybody', async () => {
  const ann = await signUpPerson('Ann');
  const phone = await openPhone(ann, 'ann.auto@example.com');
  const run = () => phone.maybeRunAutomaticProBackup(ann.id);
  expect(await run()).toMatchObject({ ran: false });
  await phone.saveBackupPreferences(ann.id, { autoBackupEnabled: true });
  // The setting is on, but there is no account yet.
  expect(await run()).toMatchObject({ ran: false });
  await phone.connectGoogleDriveBackup(ann.id);
  // The first call raises its flag before it waits for anything, so the second one finds it and is
  // turned away.
  const runs = await Promise.all([run(), run()]);
  expect(runs.map(({ ran }) => ran)).toEqual([true, false]);
  // The flag is down again; now the run just made is too recent.
  expect(await run()).toMatchObject({ ran: false });

  const found = await openPhone(ann, 'ann.auto@example.com');
  await found.saveBackupPreferences(ann.id, { autoBackupEnabled: true });
  // The time of the last run is kept on the phone, so here a backup is due, and the server says
  // that the account is connected. Only the sign-in to the cloud is lacking, and the run fails
  // because it must not ask for one.
  await expect(found.maybeRunAutomaticProBackup(ann.id)).rejects.toThrow('sign in again');
});
