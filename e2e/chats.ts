import type { Browser, Page } from 'playwright-core';

import { openPhone, remember, type SeededPerson } from './phone';

interface PhoneOptions {
  width?: number;
  /** What else the phone remembers. */
  entries?: Record<string, string>;
}

export const press = (phone: Page, name: string | RegExp) =>
  phone.getByRole('button', { name, exact: true }).tap();

export const field = (phone: Page) => phone.getByRole('textbox', { name: 'Message' });

/** A new phone of a person who has the other one among the contacts. */
export async function openPhoneWithContact(
  browser: Browser,
  address: string,
  person: SeededPerson,
  contact: SeededPerson,
  { width, entries }: PhoneOptions = {},
): Promise<Page> {
  const phone = await openPhone(browser, address, { person, width });
  const contacts = [{ ovUserId: contact.id, name: contact.name, phone: contact.phone }];
  const key = `orvanta:contacts:v1:${person.id}`;
  await remember(phone, address, { [key]: JSON.stringify(contacts), ...entries });
  await phone.goto(address);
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
