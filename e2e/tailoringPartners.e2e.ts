import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { createHostedClient } from '../backend/testing/server';
import { startApp } from './app';
import { createPerson, openPhone, picturesOf, press, type SeededPerson } from './phone';

const app = startApp();
const picture = picturesOf('tailoring-partners');

const see = (phone: Page, text: string | RegExp) =>
  phone.getByText(text).filter({ visible: true }).first().waitFor();

async function openBusiness(name: string, shopId: string) {
  const person = await createPerson(app.address, name);
  process.env.TEST_SERVER_ADDRESS = app.address;
  const client = createHostedClient(person.token);
  const profile = {
    owner_uid: person.id,
    stable_shop_id: shopId,
    business_name: `${name} Atelier`,
  };
  await client.from('brovik_business_profiles').insert(profile).throwOnError();
  return { ...person, client };
}

async function openSublets(person: SeededPerson, width?: number): Promise<Page> {
  const phone = await openPhone(app, { person, width });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, 'Tailor / Business');
  await phone.getByRole('tab', { name: 'Sublet', exact: true }).tap();
  return phone;
}

test('two businesses become partners, and part again', async () => {
  const folake = await openBusiness('Folake Ade', 'SHOP-FOL-1001');
  const musa = await openBusiness('Musa Bello', 'SHOP-MUS-1002');
  const sides = { business_a_uid: folake.id, business_b_uid: musa.id };
  const link = { id: 'new', ...sides, initiator_uid: folake.id, recipient_uid: musa.id };
  await folake.client.from('brovik_b2b_relationships').insert(link).throwOnError();

  const [asking, asked] = [await openSublets(folake), await openSublets(musa, 360)];
  await see(asked, 'INCOMING B2B HANDSHAKE');
  await picture(asked, 'incoming');
  await press(asked, 'Accept');
  await see(asked, 'B2B relationship established.');
  await picture(asked, 'partners');

  await asking.getByRole('tab', { name: 'C/C', exact: true }).tap();
  await asking.getByRole('tab', { name: 'Sublet', exact: true }).tap();
  await press(asking, 'Suspend');
  await see(asking, /can’t be undone/);
  await picture(asking, 'suspend');
  await press(asking, 'Cancel');
  await press(asking, 'End Relationship');
  await asking.getByRole('button', { name: 'End Relationship' }).last().tap();
  await see(asking, 'B2B relationship ended.');
});
