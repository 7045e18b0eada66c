/*
 * Plays calls between several people on four phones, using the app's own screens. The phones are
 * opened once and shared, so the second test continues with whatever the first left on them. A
 * press on one phone is usually confirmed by waiting for words on another, and `hears` and
 * `isSilent` check the sound as people join and leave.
 */
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { hears, isSilent, watchDevices } from './callDevices';
import { foundGroup, openPhoneWithContacts } from './chats';
import { createPerson, picturesOf, press, runDevActionAt, type SeededPerson } from './phone';

const names = ['Amara Nwosu', 'Chidi Eze', 'Halima Sani', 'Oluwaseun Adebayo-Williams'];

const app = startApp();
const picture = picturesOf('group-calls');

const says = (phone: Page, text: string | RegExp) => phone.getByText(text).last().waitFor();

/**
 * Holds the promise instead of the phones, so `??=` starts the opening once and either test can be
 * run alone. If opening fails, both tests get the same failure.
 */
let opened: ReturnType<typeof openPhones>;

/** Amara knows the others, who are only in a group with each other. */
async function openPhones() {
  const people: SeededPerson[] = [];
  for (const name of names) people.push(await createPerson(app.address, name));
  const [amara, ...others] = people as [SeededPerson, ...SeededPerson[]];
  for (const { id } of others) await runDevActionAt(app.address, 'people/connect', amara.id, id);
  const phones: Page[] = [];
  // One after another, as starting the app keeps the machine busy.
  for (const person of people) {
    // Amara gets all the others as contacts, and each of them gets only her, matching the
    // connections made above.
    const contacts = person === amara ? others : [amara];
    const width = person === others[0] ? 360 : 412;
    phones.push(
      await openPhoneWithContacts(app, person, contacts, { width, prepare: watchDevices }),
    );
  }
  await foundGroup(app, 'Ikeja Runners', amara, ...others);
  return phones as [Page, Page, Page, Page];
}

test('a group talks until its host hangs up', async () => {
  const [amara, chidi, halima, seun] = await (opened ??= openPhones());
  await amara.getByRole('tab', { name: /^Chat/ }).tap();
  await press(amara, /Ikeja Runners/);
  await press(amara, 'Audio call');
  await says(seun, 'Amara Nwosu · Incoming audio call…');
  await picture(seun, 'ringing');
  await press(chidi, 'Answer');
  await Promise.all([hears(amara), hears(chidi)]);
  await press(chidi, 'Mute');
  await says(amara, 'Chidi Eze muted their microphone');

  await press(halima, 'Answer');
  // The number before the slash counts those in the call: Amara, Chidi and Halima make 3 while the
  // fourth phone still rings. It falls to 2 once Halima has left.
  await says(chidi, '3/12(A)');
  await hears(halima);
  await picture(halima, 'audio');
  await shareOwnPlace(halima);
  await says(amara, 'Halima Sani left the call');
  await says(amara, '2/12(A)');
  // It shows only for a moment.
  await Promise.all([says(chidi, 'Call Ended'), press(amara, 'End call')]);
  await Promise.all([isSilent(amara), isSilent(chidi), isSilent(halima)]);
  // This phone never answered, so its ringing has to stop because the host ended the call.
  await seun.getByText('Incoming audio call…').waitFor({ state: 'detached' });
  await press(amara, 'Back');
});

/** The place goes to the group's chat. Afterwards, the person leaves the call. */
async function shareOwnPlace(phone: Page): Promise<void> {
  await phone.context().grantPermissions(['microphone', 'geolocation']);
  // Allowed and set before the menu is opened, so the app gets a fixed position without a prompt.
  await phone.context().setGeolocation({ latitude: 6.5244, longitude: 3.3792 });
  await press(phone, 'More');
  await press(phone, 'Share location');
  await says(phone, /Shared location/);
  await picture(phone, 'place');
  await press(phone, 'Send message');
  await press(phone, 'End call');
}

test('two people add a third, who stays with either of them', async () => {
  const [amara, chidi, halima] = await (opened ??= openPhones());
  await amara.getByRole('tab', { name: 'Dashboard' }).tap();
  await press(amara, 'Manage Contacts');
  await press(amara, /Chidi Eze \+/);
  await press(amara, 'Audio');
  await press(chidi, 'Answer');
  await hears(chidi);
  await press(amara, 'More');
  await press(amara, 'Add person');
  await amara.getByPlaceholder('Search contacts').last().fill('hal');
  await picture(amara, 'add-person');
  await press(amara, /^Halima Sani/);
  await says(chidi, 'Amara Nwosu is adding Halima Sani · RoRa…');
  await press(halima, 'Answer');
  await hears(halima);
  await press(chidi, 'More');
  await press(chidi, 'Call information');
  await says(chidi, 'Number hidden · RoRa');
  await picture(chidi, 'information');
  await press(chidi, 'Close');

  // Amara started this call, yet it goes on without her: Halima still counts 2. In the group's
  // call above, her hanging up ended it for everyone.
  await press(amara, 'End call');
  await isSilent(amara);
  await says(halima, '2/12(A)');
  await picture(halima, 'two-left');
  await Promise.all([says(halima, 'Everyone else has left the call.'), press(chidi, 'End call')]);
});
