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

/** Amara knows the others, who are only in a group with each other. */
async function openPhones() {
  const people: SeededPerson[] = [];
  for (const name of names) people.push(await createPerson(app.address, name));
  const [amara, ...others] = people as [SeededPerson, ...SeededPerson[]];
  for (const { id } of others) await runDevActionAt(app.address, 'people/connect', amara.id, id);
  const phones: Page[] = [];
  // One after another, as starting the app keeps the machine busy.
  for (const person of people) {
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
  const [amara, chidi, halima, seun] = await openPhones();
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
  await says(chidi, '3/12(A)');
  await hears(halima);
  await picture(halima, 'audio');
  await shareOwnPlace(halima);
  await says(amara, 'Halima Sani left the call');
  await says(amara, '2/12(A)');
  await press(amara, 'End call');
  await says(chidi, 'Call Ended');
  await Promise.all([isSilent(amara), isSilent(chidi), isSilent(halima)]);
  await seun.getByText('Incoming audio call…').waitFor({ state: 'detached' });

});

/** The place goes to the group's chat. Afterwards, the person leaves the call. */
async function shareOwnPlace(phone: Page): Promise<void> {
  await phone.context().grantPermissions(['microphone', 'geolocation']);
  await phone.context().setGeolocation({ latitude: 6.5244, longitude: 3.3792 });
  await press(phone, 'More');
  await press(phone, 'Share location');
  await says(phone, /Shared location/);
  await picture(phone, 'place');
  await press(phone, 'Send message');
  await press(phone, 'End call');
}
