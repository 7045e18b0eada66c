import type { Page } from 'playwright-core';

import { type App, openPhone, press, remember, type SeededPerson } from './phone';

interface PhoneOptions {
  width?: number;
  /** More entries of the phone's storage. */
  entries?: Record<string, string>;
}

export const field = (phone: Page) => phone.getByRole('textbox', { name: 'Message' });

/** A new phone of a person with these contacts. */
export async function openPhoneWithContacts(
  app: App,
  person: SeededPerson,
  contacts: Pick<SeededPerson, 'id' | 'name' | 'phone'>[],
  { width, entries }: PhoneOptions = {},
): Promise<Page> {
  const phone = await openPhone(app, { person, width });
  const kept = contacts.map(({ id, name, phone }) => ({ ovUserId: id, name, phone }));
  const key = `orvanta:contacts:v1:${person.id}`;
  await remember(phone, app.address, { [key]: JSON.stringify(kept), ...entries });
  await phone.goto(app.address);
  await phone.getByRole('tab', { name: 'Dashboard' }).waitFor();
  return phone;
}

export async function openChat(phone: Page, name: string): Promise<void> {
  await press(phone, 'Manage Contacts');
  await press(phone, new RegExp(name));
  await press(phone, 'Message');
  await field(phone).waitFor();
}

export async function write(phone: Page, text: string): Promise<void> {
  await field(phone).fill(text);
  await press(phone, 'Send message');
}
