/*
 * Sends five kinds of things over a connection that spoils answers in three ways, and counts in
 * the database that each arrives exactly once. `kinds` describes how to open, prepare, send and
 * resume a thing, and the loop at the end makes one test of each entry. The phones talk to the
 * server through `line`, while people, dev actions and counts go to the app directly and are never
 * spoiled. In a test the same phone meets all three faults in turn, so `prepare` must work from
 * wherever `again` left it.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { openChat, openPhoneWithContacts, write } from './chats';
import {
  createPerson,
  openPhone,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
  see,
  until,
} from './phone';
import { openWorkspace, photoOf } from './tailors';
import { openWeakLine, type WeakLine } from './weakLine';

/**
 * Set while the app starts, so it must not be read when the module loads. That is why `onLine` is
 * a function and the entries of `kinds` use `line` inside their own functions.
 */
let line: WeakLine;
const app = startApp(async (address) => {
  line = await openWeakLine(address);
});
after(() => line.stop());
const picture = picturesOf('weak-line');
/**
 * The app's browser with the address of the line, so that what the phone asks for passes through
 * it.
 */
const onLine = () => ({ browser: app.browser, address: line.address });

/** What people make, each with another kind of request. */
interface Kind {
  open: (person: SeededPerson) => Promise<Page>;
  /** All but the last button. */
  prepare?: (phone: Page) => Promise<void>;
  send: (phone: Page) => Promise<void>;
  /** What is left to do once the line is better. Nothing, where it goes by itself. */
  again?: (phone: Page) => Promise<void>;
  /** How many the server has, of this person. */
  count: string;
}

async function openFriend(person: SeededPerson): Promise<Page> {
  const friend = await createPerson(app.address, 'Ben Eze');
  await runDevActionAt(app.address, 'people/connect', person.id, friend.id);
  const phone = await openPhoneWithContacts(onLine(), person, [friend]);
  await openChat(phone, 'Ben Eze');
  return phone;
}

/**
 * `$1` is the id of the person. The cast matters: a plain `count(*)` is a bigint, which drivers
 * may hand over as something other than a number, and the strict comparison would fail.
 */
const messages = 'select count(*)::int as count from ov_messages where sender_user_id = $1';

const kinds: Record<string, Kind> = {
  message: {
    open: openFriend,
    send: (phone) => write(phone, 'The fabric is here'),
    count: messages,
  },
  photo: {
    open: openFriend,
    async prepare(phone) {
      await press(phone, 'Show message tools');
      await press(phone, 'Attachments');
      const choosing = phone.waitForEvent('filechooser');
      await press(phone, 'Photos');
      await (await choosing).setFiles(await photoOf(phone, 'teal'));
    },
    send: (phone) => press(phone, 'Send'),
    // A photo does not go out by itself after a fault; the message has to be closed and the
    // sending repeated.
    async again(phone) {
      await press(phone, 'OK');
      await press(phone, 'Retry');
    },
    count: messages,
  },
  card: {
    async open(person) {
      const phone = await openPhone(onLine(), { person });
      await phone.goto(`${line.address}/bcg`);
      return phone;
    },
    async prepare(phone) {
      await phone.getByRole('radio', { name: 'Select Creative Coral card template' }).tap();
      await press(phone, 'Continue to contact details');
      await press(phone, 'Review card');
    },
    send: (phone) => press(phone, 'Create editable card'),
    // The second press must save the same card and not a new one. Going back to the list readies
    // the phone for the next fault.
    async again(phone) {
      await press(phone, 'Create editable card');
      await see(phone, 'SAVED · v1');
      await press(phone, 'Cards');
    },
    count: 'select count(*)::int as count from bcg_cards where owner_id = $1',
  },
  client: {
    open: (person) => openWorkspace(onLine(), person, 'Tailor / Business'),
    async prepare(phone) {
      await phone.getByRole('tab', { name: 'C/C', exact: true }).tap();
      await press(phone, 'Add client');
      await phone.getByLabel('Full Name').fill('Folake Adeyemi');
    },
    send: (phone) => press(phone, 'Save Client Profile'),
    again: (phone) => press(phone, 'Skip for now'),
    count: 'select count(*)::int as count from brovik_contacts where tailor_uid = $1',
  },
  withdrawal: {
    // Makes a first withdrawal while the line is good, since that sets up the account and the PIN.
    // The person thus starts with a count of 1. The deposit covers everything: 20,000 less 1,000
    // and three times 2,000 leaves 13,000.
    async open(person) {
      await runDevActionAt(app.address, 'wallet/deposit', person.id, '20000');
      const phone = await openPhone(onLine(), { person });
      await phone.goto(`${line.address}/feature-return?target=cofra`);
      await press(phone, 'Withdraw');
      await press(phone, 'Bank');
      await phone.getByRole('radio', { name: 'Zuma Bank' }).tap();
      await phone.getByLabel('Account number').fill('0123454471');
      await press(phone, 'Add account');
      await phone.getByLabel('Amount').fill('1000');
      await press(phone, 'Withdraw ₦1,000');
      await phone.getByLabel('New PIN').fill('1234');
      await phone.getByLabel('Repeat the PIN').fill('1234');
      await press(phone, 'Withdraw ₦1,000');
      await phone.getByText('Confirm withdrawal').waitFor({ state: 'detached' });
      return phone;
    },
    async prepare(phone) {
      await press(phone, 'Withdraw');
      await phone.getByLabel('Amount').fill('2000');
      await press(phone, 'Withdraw ₦2,000');
      await phone.getByLabel('PIN', { exact: true }).fill('1234');
    },
    send: (phone) => press(phone, 'Withdraw ₦2,000'),
    async again(phone) {
      // What the history shows needs no second try.
      if (await phone.getByText('Confirm withdrawal').isVisible()) {
        // Still open means that the phone has not found the withdrawal in the history, so it is
        // sent again.
        await press(phone, 'Withdraw ₦2,000');
      }
      await phone.getByText('Confirm withdrawal').waitFor({ state: 'detached' });
    },
    count: 'select count(*)::int as count from cofra_payout_requests where uid = $1',
  },
};

for (const [name, kind] of Object.entries(kinds)) {
  test(`a ${name} arrives once, though answers come from a portal, get lost or stall`, async () => {
    // A new person for each kind keeps the counts apart, though the tests share one database.
    const person = await createPerson(app.address, 'Ada Obi');
    const phone = await kind.open(person);
    // Needed for the jumps in time below. It comes after `open`, which runs on the ordinary clock.
    await phone.clock.install();
    const count = async () => {
      const [row] = await app.server.database.query<{ count: number }>(kind.count, [person.id]);
      return row?.count ?? 0;
    };
    const first = await count();
    for (const [index, fault] of (['portal', 'lose', 'stall'] as const).entries()) {
      await kind.prepare?.(phone);
      // Spoiled only after `prepare`, so that the fault hits the sending itself. The returned
      // function tells how many requests were hit, and waiting for one shows that the fault really
      // took place.
      const spoiled = line.spoil(fault);
      await kind.send(phone);
      await until(
        async () => spoiled() > 0,
        async () => 'Nothing was sent.',
      );
      // Past every deadline, and the second try's.
      for (let minute = 0; minute < 2; minute += 1) {
        // The real second gives requests time to travel, and the jump then sets off timers that
        // are due within a minute.
        await phone.waitForTimeout(1000);
        await phone.clock.fastForward(60_000);
      }
      await picture(phone, `${name}-${fault}`);
      // The line is mended before `again`, so the resumed try gets a proper answer.
      line.mend();
      await kind.again?.(phone);
      // The count must grow by one with each fault. For the withdrawal, which starts at 1, that is
      // 2, 3 and 4.
      await until(
        async () => (await count()) === first + index + 1,
        async () => `The server has ${await count()}.`,
      );
    }
    // Whatever is still waiting goes out now.
    await phone.clock.fastForward(60_000);
    // Real time again, for late repeats to reach the server. The waits above stop at the first
    // right number and would miss a duplicate that comes afterwards; this last count does not.
    await phone.waitForTimeout(2000);
    assert.equal(await count(), first + 3);
    await picture(phone, name);
  });
}
