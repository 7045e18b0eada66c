/*
 * Provides the steps that tests about chats have in common, from seeded contacts to a group ready
 * for writing. Some steps go through the page as a person would, others straight to the server or
 * into the phone's storage, where the way there isn't what a test is about. A typical order is
 * createContacts, openPhoneWithContacts, openChat and then write, with message to wait for the
 * result on another phone.
 */
import assert from 'node:assert/strict';
import type { Locator, Page } from 'playwright-core';

import {
  type App,
  createPerson,
  openPhone,
  type PhoneOptions,
  press,
  runDevActionAt,
  type SeededPerson,
} from './phone';

/** People who are contacts of each other. */
export async function createContacts<Names extends string[]>(
  address: string,
  ...names: Names
): Promise<{ [Index in keyof Names]: SeededPerson }> {
  // Created at the same time, yet returned in the order of the names, which the tuple type
  // promises to the caller.
  const people = await Promise.all(names.map((name) => createPerson(address, name)));
  for (const [index, { id }] of people.entries()) {
    // Pairs each person with those before them, so no pair is connected twice: three people give
    // 1–0, 2–0 and 2–1.
    for (const other of people.slice(0, index)) {
      await runDevActionAt(address, 'people/connect', id, other.id);
    }
  }
  return people as { [Index in keyof Names]: SeededPerson };
}

/** `last`, as the list behind the chat may show the same text. */
export const message = (phone: Page, text: string) => phone.getByText(text, { exact: true }).last();

export const field = (phone: Page) => phone.getByRole('textbox', { name: 'Message' });

/** A new phone of a person with these contacts. */
export async function openPhoneWithContacts(
  app: App,
  person: SeededPerson,
  contacts: Pick<SeededPerson, 'id' | 'name' | 'phone'>[],
  { entries, ...options }: PhoneOptions = {},
): Promise<Page> {
  const kept = contacts.map(({ id, name, phone }) => ({ ovUserId: id, name, phone }));
  const key = `orvanta:contacts:v1:${person.id}`;
  // Entries of the caller come last, so one under the same key replaces the contacts made here.
  const stored = { [key]: JSON.stringify(kept), ...entries };
  const phone = await openPhone(app, { ...options, person, entries: stored });
  // The tab shows that the app has started, so callers can press things right away.
  await phone.getByRole('tab', { name: 'Dashboard' }).waitFor();
  return phone;
}

/**
 * Starts from the Dashboard, where "Manage Contacts" is. The name is used as a pattern and may be
 * a part of the label, so characters with a meaning in regular expressions would need escaping.
 */
export async function openChat(phone: Page, name: string): Promise<void> {
  await press(phone, 'Manage Contacts');
  await press(phone, new RegExp(name));
  await press(phone, 'Message');
  await field(phone).waitFor();
}

export async function write(phone: Page, text: string): Promise<void> {
  // Replaces whatever the field held, so a half-written text doesn't end up in the message.
  await field(phone).fill(text);
  await press(phone, 'Send message');
}

/** Holds a message until its actions open, which takes a busy phone longer. */
export async function hold(bubble: Locator): Promise<void> {
  const phone = bubble.page();
  // The mouse has to be over the bubble first, as pressing down acts wherever it is at that
  // moment.
  await bubble.hover();
  await phone.mouse.down();
  await phone.getByRole('dialog', { name: 'Message', exact: true }).waitFor();
  await phone.mouse.up();
}

/** Calls a group procedure as the app does. */
async function askGroups({ address }: App, person: SeededPerson, procedure: string, given: object) {
  // Repeats for the one expected refusal. Any other error fails the assertion, with the server's
  // answer in its message, and there is no limit here on the number of tries.
  for (;;) {
    const response = await fetch(`${address}/rest/v1/rpc/${procedure}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', 'x-orvanta-session': person.token },
      body: JSON.stringify({ p_session_token: person.token, ...given }),
    });
    const answer = await response.text();
    // A procedure may answer with an empty body, which JSON.parse would reject, so it is returned
    // as it is.
    if (response.ok) return answer && JSON.parse(answer);
    // The person's phone hasn't registered its key yet.
    assert.match(answer, /ORVANTA_GROUP_UPGRADE_REQUIRED/);
    await new Promise((resolve) => setTimeout(resolve, 200));
  }
}

/** A group whose members have accepted already. Their phones must be open. */
export async function foundGroup(
  app: App,
  name: string,
  founder: SeededPerson,
  ...members: SeededPerson[]
) {
  await askGroups(app, founder, 'ov_group_create_atomic', {
    p_creation_token: name,
    p_group_name: name,
    p_group_type: 'private',
    p_description: '',
    p_purpose: 'Running on Saturdays',
    p_group_image_url: null,
    p_member_user_ids: members.map(({ id }) => id),
    p_invitation_expiry_hours: 72,
  });
  for (const member of members) {
    // Takes the first pending invitation without looking at its group, so a member should have no
    // other one open.
    const [invitation] = (await askGroups(app, member, 'ov_group_list_my_invitations', {
      p_status: 'pending',
    })) as { invitation_id: string }[];
    await askGroups(app, member, 'ov_group_respond_invitation', {
      p_invitation_id: invitation?.invitation_id,
      p_accept: true,
      p_reason: null,
    });
  }
}
