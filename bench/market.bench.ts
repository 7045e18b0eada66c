/*
 * Measures frames while scrolling a market of 500 garments against frames of the same page at
 * rest. A seller's listings, each with its own photo, go straight to the server; a buyer's phone
 * then scrolls until the oldest one appears. Only after that are the frames timed, so the list has
 * already been gone through to its end.
 */
import type { Page } from 'playwright-core';

import { type App, createPerson, openPhone, press, type SeededPerson } from '@/e2e/phone';
import { leastRatio, type Rows } from './measure';
import { buildWithFeatures } from './setup/buildApps';
import { frameTime } from './setup/frameTime';
import { scrolling } from './setup/scrolling';
import { storePhotos } from './setup/storePhotos';
import { openWebApp } from './setup/webApp';

const count = 500;

/** Each with a photo of its own. "Garment 0" is the oldest. */
async function listGarments(app: App, seller: SeededPerson): Promise<void> {
  const photos = await storePhotos(app, seller, `chat-media/brovik-market/${seller.id}/all`, count);
  // Garment 0 is dated 500 minutes back and garment 499 one minute back, so no two share a time
  // and their order is fixed.
  const listings = photos.map((url, index) => ({
    id: `MKT-${index}`,
    seller_uid: seller.id,
    business_name: 'Ireti Couture & Bridal House',
    title: `Garment ${index}`,
    garment_type: 'Gown',
    size_note: 'M · loose fit',
    material: 'Ankara wax print',
    quantity: 2,
    media: [{ id: `MED-${index}`, type: 'image', url }],
    metadata: { askingPrice: 20_000 + index },
    updated_at: new Date(Date.now() - (count - index) * 60_000).toISOString(),
  }));
  const response = await fetch(`${app.address}/rest/v1/brovik_market_listings`, {
    method: 'POST',
    headers: { 'x-orvanta-session': seller.token, 'content-type': 'application/json' },
    body: JSON.stringify(listings),
  });
  // Without the listings `openEnd` would wait in vain, so a refusal stops the run here and shows
  // the server's answer.
  if (!response.ok) throw new Error(`The server takes no listings: ${await response.text()}`);
}

/** The market, scrolled down to its last garment. */
async function openEnd(app: App, buyer: SeededPerson): Promise<Page> {
  const phone = await openPhone(app, { person: buyer });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, 'Individual / Client');
  await phone.getByRole('tab', { name: 'Market', exact: true }).tap();
  // The newest garment shows that the market has loaded, and scrolling can begin.
  await phone.getByText(`Garment ${count - 1}`, { exact: true }).waitFor();
  const last = phone.getByText('Garment 0', { exact: true });
  // The pointer must be over the page's list for the wheel to move it.
  await phone.mouse.move(200, 500);
  // `count` doesn't wait; it is 0 until the garment is in the document. The loop has no limit of
  // its own and relies on the oldest garment turning up.
  while (!(await last.count())) {
    await phone.mouse.wheel(0, 3000);
    // A short pause lets the page react before the next push.
    await phone.waitForTimeout(20);
  }
  return phone;
}

export const rows: Rows = async () => {
  const app = await openWebApp(buildWithFeatures);
  const [seller, buyer] = [
    await createPerson(app.address, 'Ann'),
    await createPerson(app.address, 'Bob'),
  ];
  await listGarments(app, seller);
  const phone = await openEnd(app, buyer);
  const scroll = await scrolling(phone);
  // Both sides use the same phone in turn, so the length of the list weighs on both and the ratio
  // shows the scrolling alone.
  const ratio = await leastRatio(
    () => frameTime(phone, scroll),
    () => frameTime(phone, async () => {}),
  );
  await app.close();
  return [
    {
      what: 'A frame while scrolling through a market of 500 garments',
      comparedWith: 'one at rest',
      ratio,
      limit: 1.2,
    },
  ];
};
