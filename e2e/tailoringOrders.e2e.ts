/*
 * Takes an order for a client without an account from the form to its delivery on a tailor's
 * phone. Halfway the requests to the server are cut off, and the changes made meanwhile have to be
 * kept and sent once the network is back. A second phone of the same tailor then shows whether
 * they arrived. It also serves for a check that a double press on a button can't hit what replaces
 * it.
 */
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openTab, picturesOf, press, see } from './phone';
import { openWorkspace } from './tailors';

const app = startApp();
const picture = picturesOf('tailoring-orders');

async function openSettings(phone: Page, title: string): Promise<void> {
  await openTab(phone, 'Settings');
  // Exact, because a title such as "Staff" is also a part of longer texts.
  await phone.getByText(title, { exact: true }).tap();
}

/**
 * Fills in the form, saves the order and opens it again from Home. Ends on the order's own page,
 * where its status can be changed.
 */
async function takeJob(phone: Page): Promise<void> {
  await openTab(phone, 'Orders');
  await openTab(phone, 'New Order');
  await press(phone, 'Create New Job');
  await phone.getByLabel('Or a name, for this job only').fill('Folake Adeyemi-Bankole');
  // The search goes by more than the name: "hausa" has to bring up Babban Riga.
  await phone.getByPlaceholder('Search garment, country, region or style').fill('hausa');
  await picture(phone, 'garments');
  await press(phone, /^Babban Riga/);
  await phone.getByLabel('Style Description').fill('Wine aso-oke, gold thread at the neck');
  await press(phone, 'Fabric Type');
  await phone.getByPlaceholder('Search fabric name or alias').fill('Hand-made');
  await picture(phone, 'fabrics');
  await press(phone, /^Use “Hand-made” as custom fabric/);
  // Screen readers say what was chosen, too.
  const fabric = { name: 'Fabric Type', description: 'Hand-made' };
  await phone.getByRole('button', fabric).waitFor();
  await phone.getByLabel('Agreed Total').fill('85000');
  await press(phone, 'Delivery Date');
  // The 15th of the next month exists in every month and lies ahead on whatever day the test runs.
  await press(phone, 'Next month');
  await phone.getByText('15', { exact: true }).tap();
  await press(phone, 'Confirm Date');
  await picture(phone, 'form');
  await press(phone, 'Save Order');
  await phone.getByText('Order Saved').waitFor();
  await press(phone, 'OK');
  await openTab(phone, 'Home');
  await press(phone, /^Folake Adeyemi-Bankole/);
  await press(phone, 'Open Order');
  // The way from Home leads to the invoice first, and "Back" from there to the order.
  await phone.getByText('Proforma Detail').waitFor();
  await press(phone, 'Back');
  await phone.getByText('Update Status').waitFor();
}

test('a walk-in job goes from the form to "Ready", also without a network', async () => {
  const ann = await createPerson(app.address, 'Ann Obi');
  const phone = await openWorkspace(app, ann, 'Tailor / Business', { width: 360 });
  await takeJob(phone);
  await picture(phone, 'detail');

  await openSettings(phone, 'Staff');
  await phone.getByLabel('Staff / Tailor name').fill('Blessing Etim');
  await press(phone, 'Save Staff Profile');
  await press(phone, 'Assign Jobs');
  await picture(phone, 'queue');
  await press(phone, /^Assign tailor for BM-/);
  // The button's name changes once somebody is assigned, so finding it under the new one proves
  // that the first press worked. The second press brings an alert, which has to be closed before
  // the board can be used.
  await press(phone, /^Reassign tailor for BM-/);
  await press(phone, 'OK');
  await phone.getByRole('radio', { name: 'Cutting' }).tap();
  // Waits until the step is really checked, so that this change is made before the network goes.
  await phone.getByRole('radio', { name: 'Cutting', checked: true }).waitFor();
  await picture(phone, 'board');

  // Just the paths to the server's data are cut off. A request to /rest/v1/ fails, while the app's
  // own pages could still load.
  const server = /\/(api|rest|realtime|storage)\//;
  await phone.context().route(server, (route) => route.abort());
  // The order is still open there.
  await openTab(phone, 'Orders');
  await press(phone, 'Edit Order');
  await phone.getByLabel('Order description').fill('Blue, with silver thread');
  await phone.getByLabel('Total').fill('100,000');
  await phone.getByRole('radio', { name: 'Urgent' }).tap();
  await picture(phone, 'edit');
  await press(phone, 'Save Order Changes');
  // A second change without a network, on top of the edited order. Both have to reach the server
  // later.
  await phone.getByRole('radio', { name: 'Ready' }).tap();
  // The same locator serves twice: the notice has to come now and to go after the network is back.
  const notice = phone.getByText('Saved on this phone.');
  await notice.waitFor();
  await picture(phone, 'ready');

  await phone.context().unroute(server);
  await openTab(phone, 'Orders');
  await press(phone, /^Babban Riga/);
  // The second phone is opened only when the notice is gone. Before that the server may not have
  // the changes yet.
  await notice.waitFor({ state: 'detached' });
  const other = await openWorkspace(app, ann, 'Tailor / Business');
  await openTab(other, 'Orders');
  await press(other, /^Babban Riga/);
  await other.getByText('Blue, with silver thread').waitFor();
  await other.getByText('Blessing Etim').first().waitFor();
  // The edited total, in place of the 85,000 from the form.
  await other.getByText('₦100,000').first().waitFor();
  await other.getByRole('radio', { name: 'Ready', checked: true }).waitFor();
  await picture(other, 'other-phone');

  // The second tap of a double press doesn't open what has come in the button's place.
  await other.getByRole('button', { name: 'Confirm Delivered' }).evaluate(async (button) => {
    // elementFromPoint counts from the visible area and finds nothing outside it.
    button.scrollIntoView({ block: 'center' });
    // Measured once, before the first click. The second has to land on the same spot even if the
    // button is gone by then.
    const { left, top, width, height } = button.getBoundingClientRect();
    // The pause follows each click: click, 100 ms, click, and no wait at the end.
    for (const pause of [100, 0]) {
      const under = document.elementFromPoint(left + width / 2, top + height / 2);
      (under as HTMLElement).click();
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  });
  await see(other, 'Delivery completed');
  await other.getByRole('button', { name: 'Reopen Order' }).waitFor();
  // This field belongs to the form for editing. If it stayed, the second click would have opened
  // the form.
  await other.getByLabel('Order description').waitFor({ state: 'detached' });
});
