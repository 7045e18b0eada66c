import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, picturesOf, press, type SeededPerson } from './phone';

const app = startApp();
const picture = picturesOf('tailoring-orders');

const openTab = (phone: Page, name: string) => phone.getByRole('tab', { name, exact: true }).tap();

async function openWorkshop(person: SeededPerson, width?: number): Promise<Page> {
  const phone = await openPhone(app, { person, width });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, 'Tailor / Business');
  return phone;
}

test('a tailor takes a walk-in job', async () => {
  const ann = await createPerson(app.address, 'Ann Obi');
  const phone = await openWorkshop(ann, 360);
  await openTab(phone, 'Orders');
  await phone.getByText('No jobs yet').waitFor();
  await picture(phone, 'empty');
  await openTab(phone, 'New Order');
  await press(phone, 'Create New Job');
  await picture(phone, 'form');
  await press(phone, 'Select Client');
  await phone.getByPlaceholder('Search clients...').fill('Folake Adeyemi');
  await picture(phone, 'client');
  await press(phone, /Use “Folake Adeyemi”/);
  await phone.getByPlaceholder('Search garment, country, region or style').fill('agba');
  await picture(phone, 'garment');
  await phone
    .getByRole('button', { name: /Agbada/ })
    .first()
    .tap();
  await phone.getByLabel('Style Description').fill('Wine aso-oke, gold thread at the neck');
  await phone.getByLabel('Agreed Total').fill('85,000');
  await picture(phone, 'pricing');
  await press(phone, 'Delivery Date');
  await picture(phone, 'date');
  await press(phone, 'Next month');
  await phone.getByText('15', { exact: true }).tap();
  await press(phone, 'Confirm Date');
  await picture(phone, 'filled');
  await press(phone, 'Save Order');
  await phone.getByText('Order Saved').waitFor();
  await picture(phone, 'saved');
  await press(phone, 'OK');
  await press(phone, 'Open Order');
  await phone.getByText('Update Status').waitFor();
  await picture(phone, 'detail');
  await phone.getByText('Cancel Order').scrollIntoViewIfNeeded();
  await picture(phone, 'detail-end');
});
